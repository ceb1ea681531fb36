#pragma once

#include "OwnerTable.h"
#include "RuleSet.h"

#include <FileScanKit/FileScanner.h>
#include <SafeDelete/DeletionRequest.h>

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// One file or folder that a rule found.
struct CleanupItem {
    std::string path; ///< tells items apart
    std::string name; ///< for showing
    bool isDirectory = false;
    SizeTotals totals;
    std::string root;        ///< the folder under which it was found; removal stays inside it
    bool isRootItem = false; ///< it is the root itself: removing it empties the folder and keeps it
    FreedSpace freedSpace;
    std::int64_t freedBytes = 0; ///< by removing this item alone
    std::uint64_t fileID = 0;    ///< only of what was found by listing a root

    /// The user threw it away before.
    bool isInTrash() const;
    /// What removing all the items together frees: data that they share counts once.
    static std::int64_t combinedFreedBytes(const std::vector<CleanupItem>& items);
};

struct GroupStatus {
    enum class Kind {
        unreadable, ///< a folder of the rule couldn't be read
        scanned,
        notFound, ///< there was nothing to scan
        needsHomeAccess,
        needsFullDiskAccess,
        needsHelper,
        needsTempAccess,
        unsupported, ///< this edition has no privileged helper
    };

    Kind kind = Kind::scanned;
    std::int32_t code = 0; ///< why it is unreadable

    bool operator==(const GroupStatus&) const = default;
};

/// What one rule found.
struct CleanupGroup {
    CleanupRule rule;
    GroupStatus status;
    std::vector<CleanupItem> items;
    std::int64_t issueCount = 0;           ///< places below the roots that couldn't be read
    std::int64_t skippedForFullDisk = 0;   ///< entries left out as they need Full Disk Access
    std::int64_t skippedAppleSettings = 0; ///< Apple's preference files left out for the same reason

    /// What to remove: every item, or those whose paths are given.
    std::vector<DeletionRequest> deletionRequests(const std::optional<std::set<std::string>>& selectedPaths,
                                                  const OwnerTable& owners) const;
};

struct CleanupCategory {
    std::string id;
    std::string title;
    std::vector<CleanupGroup> groups;

    std::int64_t freedBytes() const;
};

struct CleanupScanResult {
    std::vector<CleanupCategory> categories;
    Duration duration{};
    OwnerTable ownerTable;

    std::int64_t onDiskBytes() const;
    std::int64_t freedBytes() const;
    /// Of the items at these paths.
    std::int64_t freedBytesOfPaths(const std::vector<std::string>& paths) const;

    /// The same result without the items at these paths.
    CleanupScanResult removing(const std::vector<std::string>& paths) const;
};

} // namespace norvale
