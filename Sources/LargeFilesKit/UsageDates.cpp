/*
 * Picks the newest known date of a file and keeps which one it was.
 */
#include "UsageDates.h"

#include <array>
#include <utility>

namespace norvale {

std::optional<LastUse> UsageDates::lastUse() const {
    const std::array candidates{
        std::pair(opened, UsageSource::opened),     std::pair(accessed, UsageSource::accessed),
        std::pair(modified, UsageSource::modified), std::pair(added, UsageSource::added),
        std::pair(created, UsageSource::created),
    };
    std::optional<LastUse> latest;
    // Only a strictly later date replaces the one held: with opened and modified both at noon,
    // opened stays. If no date is known, the result is empty.
    for (const auto& [date, source] : candidates)
        if (date && (!latest || *date > latest->date)) latest = LastUse{*date, source};
    return latest;
}

} // namespace norvale
