#pragma once

#include <Data/Dates.h>

#include <cstdint>
#include <optional>

namespace norvale {

/// Which date a file's last use was taken from.
enum class UsageSource : std::uint8_t { opened, accessed, modified, added, created };

struct LastUse {
    mac::Date date;
    UsageSource source = UsageSource::opened;

    bool operator==(const LastUse&) const = default;
};

/// The dates that a file carries, as far as they are known.
struct UsageDates {
    std::optional<mac::Date> opened; ///< by its user, as Spotlight remembers
    std::optional<mac::Date> accessed;
    std::optional<mac::Date> modified;
    std::optional<mac::Date> added; ///< to its folder
    std::optional<mac::Date> created;

    bool operator==(const UsageDates&) const = default;

    /// The newest of them. Of equal dates the first one above counts.
    std::optional<LastUse> lastUse() const;
};

} // namespace norvale
