#pragma once

#include "FreedSpace.h"
#include "ScanIssue.h"

#include <cstdint>
#include <expected>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

struct ScanOptions {
    int workerCount = 4;
    Duration progressInterval = std::chrono::milliseconds(250);
    int maxIssuesKept = 50;
    /// File-name patterns such as "*.tmp": entries of the root itself that are left out.
    std::vector<std::string> skippedRootNames;
    /// Entries of the root itself that aren't wanted: unlike skipped ones, the report doesn't count them.
    std::function<bool(const std::string& name)> isLeftOut;
    /// Also finds out what removing each item would free; costs more.
    bool measuresFreedSpace = false;
};

struct SizeTotals {
    std::int64_t fileCount = 0;
    std::int64_t directoryCount = 0;
    std::int64_t logicalBytes = 0;
    std::int64_t allocatedBytes = 0;

    void add(const SizeTotals& other);
    bool operator==(const SizeTotals&) const = default;
};

/// One entry of the scanned folder with everything below it.
struct ScanItem {
    std::string url; ///< its path
    bool isDirectory = false;
    SizeTotals totals;
    std::uint64_t fileID = 0;
    std::optional<FreedSpace> freedSpace;
};

struct ScanReport {
    std::string root; ///< the path that was scanned, links resolved
    SizeTotals totals;
    std::optional<FreedSpace> freedSpace;
    std::vector<ScanItem> items; ///< largest first
    std::vector<ScanIssue> issues;
    std::int64_t issueCount = 0; ///< also counts those not kept in `issues`
    std::int64_t skippedMountPoints = 0;
    std::int64_t skippedDatalessDirectories = 0;
    std::int64_t skippedRootEntries = 0;
    int workerCount = 0;
    Duration duration{};
};

/// Measures everything below a folder. Doesn't enter other volumes or cloud placeholders, doesn't follow links, and
/// counts the bytes of a file with several names once.
struct FileScanner {
    ScanOptions options;

    /// Blocks until the end or until the current task is cancelled: for workers.
    std::expected<ScanReport, FileScanError> scan(const std::string& root, ScanProgressHandler progress = {}) const;
};

} // namespace norvale
