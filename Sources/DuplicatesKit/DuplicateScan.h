#pragma once

#include "DuplicateGroup.h"

#include <chrono>

namespace norvale {

/// The result of one search.
struct DuplicateScan {
    std::string root; ///< the place that was searched, as it was given
    std::int64_t minimumSize = 0;
    std::vector<DuplicateGroup> groups; ///< those that can free space, the most first, then by path
    FindReport report;                  ///< its files have become `groups`
    std::int64_t candidateCount = 0;    ///< files that weren't alone with their size
    std::int64_t sharedGroupCount = 0;  ///< groups left out because they can free nothing
    std::int64_t comparedBytes = 0;     ///< the sizes of the files that were read whole
    std::int64_t unreadableCount = 0;
    std::chrono::nanoseconds compareDuration{}, duration{};

    std::int64_t reclaimableBytes() const;
};

} // namespace norvale
