#pragma once

#include "DuplicateStream.h"

#include <FileScanKit/ContentHasher.h>

#include <cstdint>
#include <expected>
#include <vector>

namespace norvale {

/// Streams whose first files have the same digest.
struct SameContent {
    std::vector<std::vector<DuplicateStream>> sets; ///< at least two streams each, ordered by size
    std::int64_t clonesOnly = 0;                    ///< streams of several clones that are like no other
    std::int64_t unreadableCount = 0;

    static std::expected<SameContent, ContentHashError> among(std::vector<DuplicateStream> streams, HashScope scope,
                                                              const ContentHasher& hasher,
                                                              HashProgressHandler progress = {});
};

} // namespace norvale
