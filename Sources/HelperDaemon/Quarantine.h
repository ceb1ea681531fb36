#pragma once

#include <Files/OpenedFolder.h>

#include <cstdint>
#include <expected>
#include <string>

namespace norvale {

/// A folder that only root can enter, for one item on its way out of a user's Trash: what is judged there, nobody can
/// exchange any more. It is removed, once empty, with its owner.
///
/// Its name says whose item it holds. So the next helper can give back what one that died has left there.
class Quarantine {
public:
    static std::expected<Quarantine, int> make(std::uint32_t user);

    /// Gives back what helpers that died have left. To be called before anyone is served: later on, it may belong to a
    /// job.
    static void giveBackAll();

    Quarantine(Quarantine&&) = default;
    ~Quarantine() { (void)parent_.removeFolder(name_); }

    const mac::OpenedFolder& folder() const { return folder_; }
    /// Moves the item back into the Trash, under its old name if that is free. One that can't go stays, and is logged.
    /// Answers whether nothing is left here.
    bool giveBack(const mac::OpenedFolder& trash) const;

private:
    Quarantine(mac::OpenedFolder parent, std::string name, mac::OpenedFolder folder) :
        parent_(std::move(parent)), name_(std::move(name)), folder_(std::move(folder)) {}
    static std::expected<Quarantine, int> enter(mac::OpenedFolder parent, std::string name);

    mac::OpenedFolder parent_;
    std::string name_;
    mac::OpenedFolder folder_;
};

} // namespace norvale
