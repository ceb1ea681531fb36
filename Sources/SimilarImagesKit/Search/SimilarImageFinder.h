#pragma once

#include "SimilarImageCache.h"
#include "SimilarImageScan.h"

#include <FileScanKit/ContentReader.h>

#include <algorithm>
#include <expected>
#include <functional>
#include <optional>
#include <string>
#include <unordered_set>
#include <variant>

namespace norvale {

/// How many photos have been looked at, of those that no earlier search knows.
struct SimilarImageProgress {
    std::int64_t done = 0, total = 0;

    /// 0 to 1; nothing when there is nothing to do.
    std::optional<double> fraction() const {
        return total > 0 ? std::optional(double(std::min(done, total)) / double(total)) : std::nullopt;
    }
    bool operator==(const SimilarImageProgress&) const = default;
};

/// Why a search has no result: the place can't be searched, or its photos can't be read without a trace.
using SimilarImageError = std::variant<FileScanError, ContentHashError>;

/// Finds the photos of a place that look alike.
struct SimilarImageFinder {
    std::int64_t minimumSize = 100'000; ///< smaller photos are left out
    ContentReader reader;
    std::string cachePath = SimilarImageCache::defaultPath();
    std::unordered_set<std::string> privacyProtectedPaths; ///< folders that are never listed

    /// Blocks until the end or until the current task is cancelled: for workers. `progress` is called on other threads,
    /// for the first time when all photos have been found.
    std::expected<SimilarImageScan, SimilarImageError>
    find(const std::string& home, const std::string& place,
         const std::function<void(const SimilarImageProgress&)>& progress = {}) const;

    /// The photos among found files, by path. A photo with several hard links counts once.
    static std::vector<SimilarImageFile> photoFiles(std::vector<FoundFile> found);
};

} // namespace norvale
