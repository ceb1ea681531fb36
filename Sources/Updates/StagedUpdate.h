#pragma once

#include "UpdateFeed.h"

#include <Services/Bundle.h>

#include <memory>

namespace norvale {

/// A new version that lies ready beside the installed app, in a folder that only this user may enter: nobody can change
/// it between the check and the installation. The folder goes with this object, whatever is in it by then: a version
/// that wasn't wanted, or the old one.
class StagedUpdate {
public:
    /// Removes what the app left behind when it was killed with an update at hand.
    static void removeLeftover(const mac::Bundle& installed);

    /// Copies the new version and checks the copy: it must be the same app in the promised version, sealed with the key
    /// that the installed app names. Blocks.
    static std::expected<std::unique_ptr<StagedUpdate>, UpdateError> make(const UpdateItem& item,
                                                                          const mac::Bundle& installed);
    ~StagedUpdate();
    StagedUpdate(const StagedUpdate&) = delete;
    StagedUpdate& operator=(const StagedUpdate&) = delete;

    /// The new version and the installed one change places, in one step.
    std::expected<void, UpdateError> install() const;

private:
    explicit StagedUpdate(const mac::Bundle& installed);
    std::expected<void, UpdateError> check(const UpdateItem& item, const mac::Bundle& installed) const;

    const std::string installed_, folder_, copy_;
};

} // namespace norvale
