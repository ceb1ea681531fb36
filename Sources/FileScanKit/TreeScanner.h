#pragma once

#include "DiskTree.h"
#include "ScanIssue.h"

#include <expected>
#include <memory>
#include <string>
#include <unordered_set>

namespace norvale {

struct TreeScanOptions {
    int workerCount = defaultWorkerCount();
    Duration progressInterval = std::chrono::milliseconds(250);
    int maxIssuesKept = 50;
    /// Directories that are never entered, as absolute paths without a slash at the end.
    std::unordered_set<std::string> skippedPaths = {"/System/Volumes/Data"};
    std::unordered_set<std::string> privacyProtectedPaths;

    static int defaultWorkerCount();
};

/// Measures a folder or a disk into a tree. Doesn't enter other volumes or cloud placeholders, doesn't follow links,
/// and counts the bytes of a file with several names once.
struct TreeScanner {
    using Result = std::expected<std::shared_ptr<const DiskTree>, FileScanError>;

    TreeScanOptions options;

    /// Blocks until the end or until the current task is cancelled: for workers.
    Result scan(const std::string& root, ScanProgressHandler progress = {}) const;
};

} // namespace norvale
