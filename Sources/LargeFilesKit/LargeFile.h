#pragma once

#include "FileBuckets.h"
#include "LargeFileKind.h"
#include "UsageDates.h"

#include <FileScanKit/FileFinder.h>
#include <SafeDelete/AppDataLock.h>

#include <chrono>
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

struct LargeFile {
    std::string path;
    std::int64_t allocatedSize = 0; ///< the size that is shown, sorted by and added up
    std::int64_t logicalSize = 0;
    LargeFileKind kind = LargeFileKind::other;
    std::optional<std::string> typeIdentifier;
    UsageDates dates;
    std::optional<LastUse> lastUse;
    std::uint64_t fileID = 0;
    std::int64_t linkCount = 1;
    std::optional<AppDataLock> lock; ///< such a file isn't offered for removal

    std::string name() const;
    bool isHardLinked() const { return linkCount > 1; }
    /// One that nobody knows the use of counts as used lately.
    AgeBucket ageBucket(const AgeBuckets& ages) const;

    bool operator==(const LargeFile&) const = default;
};

/// Adds up sizes; a file with several names counts once.
class AllocatedTotal {
public:
    void add(const LargeFile& file);
    std::int64_t bytes() const { return bytes_; }

private:
    std::set<std::uint64_t> seen_;
    std::int64_t bytes_ = 0;
};

/// The result of one search.
struct LargeFileScan {
    std::string root;
    std::int64_t minimumSize = 0;
    std::vector<LargeFile> files; ///< the largest first, then by path
    std::int64_t totalAllocatedBytes = 0;
    FindReport report; ///< its files have become `files`
    std::chrono::nanoseconds spotlightDuration{}, duration{};

    static std::int64_t allocatedTotal(const std::vector<LargeFile>& files);
    /// The same without the files at these paths.
    LargeFileScan removing(const std::set<std::string>& paths) const;
};

} // namespace norvale
