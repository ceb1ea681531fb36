#pragma once

#include <Data/Dates.h>

#include <array>
#include <cstdint>

namespace norvale {

/// How long ago a file was last used: `mac::allCases<AgeBucket>`.
enum class AgeBucket : std::uint8_t { lastWeek, overAWeek, overAMonth, overSixMonths, overAYear };

/// How big a file is: below 100 MB, up to 1 GB, above.
enum class SizeBucket : std::uint8_t { small, medium, huge };

SizeBucket sizeBucket(std::int64_t bytes);

/// Sorts dates into buckets, all seen from one moment.
class AgeBuckets {
public:
    /// Goes by the calendar: a month before March 31 is the last day of February.
    explicit AgeBuckets(mac::Date now, mac::TimeZone zone = mac::TimeZone::local);

    AgeBucket bucket(mac::Date lastUse) const;

private:
    std::array<mac::Date, 4> ends_; ///< a date on an end belongs to the older bucket
};

} // namespace norvale
