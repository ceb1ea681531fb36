#pragma once

#include "ScanIssue.h"

#include <cstdint>
#include <expected>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace norvale {

/// Which folders a find walks into and which files it reports. Asked by several threads at once, in any order. `flags`
/// are the item's file flags (see mac::FileFlags).
class FindRules {
public:
    virtual ~FindRules() = default;
    virtual bool shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const = 0;
    virtual bool shouldInclude(std::string_view name, const std::string& path, std::uint32_t flags) const = 0;
};

struct FindOptions {
    std::int64_t minimumAllocatedSize;
    int workerCount = 4;
    Duration progressInterval = std::chrono::milliseconds(250);
    int maxIssuesKept = 50;
    /// Folders that are never listed.
    std::unordered_set<std::string> privacyProtectedPaths;
};

struct FoundFile {
    std::string path;
    std::int64_t logicalSize = 0;
    std::int64_t allocatedSize = 0;
    std::int64_t linkCount = 1;
    std::uint64_t fileID = 0;
    std::uint32_t flags = 0;
    std::optional<mac::Date> creationDate;
    std::optional<mac::Date> modificationDate;
    std::optional<mac::Date> accessDate;
    std::optional<mac::Date> addedDate; ///< when it was put into its folder

    bool operator==(const FoundFile&) const = default;
};

struct FindProgress {
    std::int64_t filesScanned = 0;
    std::int64_t directoriesScanned = 0;
    std::int64_t foundCount = 0;
    Duration elapsed{};
};

/// Called on worker threads, at most once an interval, never at the end.
using FindProgressHandler = std::function<void(const FindProgress&)>;

struct FindReport {
    std::string root;             ///< the path that was searched, links resolved
    std::vector<FoundFile> files; ///< in no particular order
    std::int64_t filesScanned = 0;
    std::int64_t directoriesScanned = 0;
    std::int64_t excludedDirectories = 0; ///< refused by the rules
    std::int64_t excludedFiles = 0;       ///< large enough, but refused by the rules
    std::int64_t skippedDatalessFiles = 0;
    std::int64_t skippedMountPoints = 0;
    std::int64_t skippedDatalessDirectories = 0;
    std::vector<std::string> privacySkips; ///< sorted
    std::vector<ScanIssue> issues;
    std::int64_t issueCount = 0; ///< also counts those not kept in `issues`
    int workerCount = 0;
    Duration duration{};

    /// What to tell about the folders that were left out; nothing when there were none.
    std::optional<std::string> privacyNote() const;
};

/// Finds the regular files of at least a size that the rules accept. Reads no file, enters no other volume and no cloud
/// placeholder, and follows no link.
struct FileFinder {
    FindOptions options;
    std::shared_ptr<const FindRules> rules;

    /// Blocks until the end or until the current task is cancelled: for workers.
    std::expected<FindReport, FileScanError> find(const std::string& root, FindProgressHandler progress = {}) const;
};

} // namespace norvale
