/*
 * Sorts sizes by fixed decimal limits, and dates by four ends counted back from one moment.
 */
#include "FileBuckets.h"

#include <algorithm>

namespace norvale {

// A limit belongs to the bucket above it: exactly 100,000,000 bytes is medium.
SizeBucket sizeBucket(std::int64_t bytes) {
    if (bytes >= 1'000'000'000) return SizeBucket::huge;
    return bytes >= 100'000'000 ? SizeBucket::medium : SizeBucket::small;
}

AgeBuckets::AgeBuckets(mac::Date now, mac::TimeZone zone) :
    ends_{mac::addingTo(now, {.days = -7}, zone), mac::addingTo(now, {.months = -1}, zone),
          mac::addingTo(now, {.months = -6}, zone), mac::addingTo(now, {.years = -1}, zone)} {}

// The ends run from newest to oldest, and the index of the first one before the date is the
// bucket. Ten days ago fails the week but passes the month, so index 1, overAWeek. If none fits,
// the index is 4, overAYear; the enum's order must match.
AgeBucket AgeBuckets::bucket(mac::Date lastUse) const {
    return AgeBucket(std::ranges::find_if(ends_, [&](mac::Date end) { return lastUse > end; }) - ends_.begin());
}

} // namespace norvale
