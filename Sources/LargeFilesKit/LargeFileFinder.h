#pragma once

#include "LargeFile.h"

#include <FileScanKit/SpotlightDates.h>

#include <array>
#include <expected>
#include <functional>
#include <unordered_set>

namespace norvale {

/// Finds the user's large files in a place, with the day each was last used.
struct LargeFileFinder {
    static constexpr std::array<std::int64_t, 4> minimumSizeChoices{10'000'000, 50'000'000, 100'000'000, 500'000'000};
    static constexpr std::int64_t defaultMinimumSize = 50'000'000;

    std::int64_t minimumSize = defaultMinimumSize;
    int workerCount = 4;
    /// Folders that aren't entered.
    std::unordered_set<std::string> privacyProtectedPaths = {};
    /// When the user last opened a file.
    std::function<std::optional<mac::Date>(const std::string&)> lastOpened = SpotlightDates::lastUsedDate;

    /// Blocks until the end or until the current task is cancelled: for workers.
    std::expected<LargeFileScan, FileScanError> find(const std::string& root, const std::string& home,
                                                     FindProgressHandler progress = {}) const;

private:
    LargeFile makeFile(const FoundFile& found) const;
};

} // namespace norvale
