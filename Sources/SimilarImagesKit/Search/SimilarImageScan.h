#pragma once

#include "ImagePair.h"
#include "SimilarImageGroup.h"

#include <Data/CaseNames.h>
#include <FileScanKit/FileFinder.h>

#include <array>
#include <string>
#include <vector>

namespace norvale {

/// What a search found. Never changed: what was moved away since is left out of the groups by `removing`.
struct SimilarImageScan {
    using Levels = std::array<SimilarGroups, mac::allCases<SimilarityLevel>.size()>;

    std::string root;                                        ///< the place, links resolved
    std::vector<std::shared_ptr<const SimilarImage>> images; ///< in the order of their paths
    std::vector<ImagePair> pairs;                            ///< of images, by their numbers
    Levels groups;                                           ///< of each level, those that can free most first
    FindReport report;
    std::int64_t fileCount = 0;       ///< hard links count once
    std::int64_t cachedCount = 0;     ///< known from an earlier search
    std::int64_t unreadableCount = 0; ///< also those that changed meanwhile or are too large
    Duration analyzeDuration{}, matchDuration{}, duration{};

    void logSummary() const;
};

/// The groups of a level with their kinds, as a screen lists them.
SimilarGroups makeGroups(const std::vector<std::shared_ptr<const SimilarImage>>& images,
                         const std::vector<ImagePair>& pairs, SimilarityLevel level);

} // namespace norvale
