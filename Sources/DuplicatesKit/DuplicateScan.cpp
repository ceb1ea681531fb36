/*
 * Adds up what the groups can free, in 64 bits; a scan without groups gives 0.
 */
#include "DuplicateScan.h"

#include <numeric>

namespace norvale {

std::int64_t DuplicateScan::reclaimableBytes() const {
    return std::transform_reduce(groups.begin(), groups.end(), std::int64_t{0}, std::plus(),
                                 [](const DuplicateGroup& group) { return group.reclaimableBytes; });
}

} // namespace norvale
