#pragma once

#include <CommonUI/Views.h>
#include <Data/Dates.h>

#include <vector>

namespace norvale {

/// How many snapshots there are; unfolded, when each was taken.
struct SnapshotList {
    std::vector<Date> dates;
    View body(Context& context) const;
};

} // namespace norvale
