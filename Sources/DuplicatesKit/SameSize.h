#pragma once

#include "DuplicateStream.h"

#include <cstdint>
#include <vector>

namespace norvale {

/// The files of a walk that have their size in common with others, and may be copies of them.
struct SameSize {
    std::vector<DuplicateStream> streams; ///< those of one size together, at least two of each
    std::int64_t fileCount = 0;
    std::int64_t clonesOnly = 0; ///< sizes left out because all their files share their storage

    /// Asks the disk about clones. Ends early when the current task is cancelled.
    static SameSize among(const std::vector<FoundFile>& files);
};

} // namespace norvale
