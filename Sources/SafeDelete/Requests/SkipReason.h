#pragma once

#include <cstdint>
#include <expected>
#include <string>

#include <Data/JsonForward.h>

namespace norvale {

/// Why an item was left alone. Compares and converts like a plain enumeration: `reason == SkipReason::notFound`.
struct SkipReason {
    enum class Kind : std::uint8_t {
        protectedPath,
        outsideRoot,
        notFound,
        symlinkedPath,
        rootNotDirectory,
        containsMountPoint,
        mountCheckFailed,
        appRunning,
        cancelled,
        requiresAdmin,
        changedSinceScan,
    };
    using enum Kind;

    Kind kind = notFound;
    std::string app; ///< the open app's name, for `appRunning`

    SkipReason(Kind reason = notFound) : kind(reason) {}
    static SkipReason running(std::string app);

    bool operator==(const SkipReason&) const = default;

    /// Fixed English, for the journal and the logs: "protected location", "Mail is running".
    std::string journalText() const;
    /// The same for the user.
    std::string localizedText() const;

    mac::Json toJson() const;
    static std::expected<SkipReason, std::string> fromJson(const mac::Json& json);
};

} // namespace norvale
