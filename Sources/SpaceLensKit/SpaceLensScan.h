#pragma once

#include "SpaceSelection.h"

#include <FileScanKit/ScanLocations.h>
#include <FileScanKit/TreeScanner.h>
#include <FileScanKit/VolumeUsage.h>
#include <cstdint>
#include <expected>
#include <memory>
#include <optional>
#include <span>

namespace norvale {

/// One measured place. It never changes: after a removal there is a new one. Copies share the tree.
struct SpaceLensScan {
    ScanLocation location;
    std::shared_ptr<const DiskTree> tree;
    std::optional<VolumeUsage> usage; ///< of the volume that holds the place, when it told
    std::int64_t trashedBytes = 0;    ///< moved to the Trash since: they still take space

    std::int64_t scannedBytes() const { return tree->directoryAllocatedBytes(DiskTree::root); }
    std::int64_t unreadableCount() const { return tree->subtreeUnreadableCount(DiskTree::root); }
    /// Used space of the disk that the tree doesn't hold. Nothing where only a part of a disk was measured.
    std::optional<std::int64_t> unaccountedBytes() const;

    /// The scan without these items. With millions of entries this is work for a worker.
    SpaceLensScan removing(std::span<const SpaceSelection> items, std::int64_t bytes) const;
};

/// Measures a place.
struct SpaceLensScanner {
    TreeScanOptions options;

    /// Blocks until the end or until the current task is cancelled.
    std::expected<SpaceLensScan, FileScanError> scan(const ScanLocation& location,
                                                     ScanProgressHandler progress = {}) const;
};

} // namespace norvale
