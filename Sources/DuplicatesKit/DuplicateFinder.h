#pragma once

#include "DuplicateScan.h"

#include <FileScanKit/ContentHasher.h>

#include <algorithm>
#include <array>
#include <expected>
#include <functional>
#include <optional>
#include <unordered_set>
#include <variant>

namespace norvale {

/// How far a search has come: it walks first, then it compares.
struct DuplicateProgress {
    std::int64_t filesScanned = 0;
    std::int64_t readBytes = 0, totalBytes = 0; ///< of the files that are read whole
    bool isComparing = false;

    /// 0 to 1; nothing while that can't be told.
    std::optional<double> fraction() const {
        if (!isComparing || totalBytes < 1) return std::nullopt;
        return double(std::min(readBytes, totalBytes)) / double(totalBytes);
    }
    bool operator==(const DuplicateProgress&) const = default;
};

/// Called on worker threads, now and then.
using DuplicateProgressHandler = std::function<void(const DuplicateProgress&)>;

/// Why a search has no result.
using DuplicateSearchError = std::variant<FileScanError, ContentHashError>;

/// Finds the user's files whose whole content is the same. Reads only files that aren't alone with their size, and
/// whole files only when both their ends are the same as well.
struct DuplicateFinder {
    static constexpr std::array<std::int64_t, 4> minimumSizeChoices{100'000, 1'000'000, 10'000'000, 50'000'000};
    static constexpr std::int64_t defaultMinimumSize = 1'000'000;

    std::int64_t minimumSize = defaultMinimumSize; ///< what a file takes on the disk
    ContentHasher hasher = {};
    /// Folders that aren't entered.
    std::unordered_set<std::string> privacyProtectedPaths = {};

    /// Blocks until the end or until the current task is cancelled: for workers.
    std::expected<DuplicateScan, DuplicateSearchError> find(const std::string& root, const std::string& home,
                                                            const DuplicateProgressHandler& progress = {}) const;
};

} // namespace norvale
