#pragma once

#include "SpaceSelection.h"

#include <cstdint>
#include <optional>
#include <variant>
#include <vector>

namespace norvale {

/// The smallest children of a folder, folded into one row.
struct SmallerItems {
    DiskTree::Directory parent;
    std::size_t first = 0; ///< how many larger children the folder has
    std::int64_t count = 0;
    std::int64_t bytes = 0;

    bool operator==(const SmallerItems&) const = default;
    /// Largest first. With hundreds of thousands of them this is work for a worker.
    std::vector<DiskTree::Item> items(const DiskTree& tree) const;
};

/// Used space of the disk that the tree doesn't hold.
struct UnscannedSpace {
    std::int64_t bytes = 0;
    bool operator==(const UnscannedSpace&) const = default;
};

using SpaceEntry = std::variant<DiskTree::Item, SmallerItems, UnscannedSpace>;

std::int64_t entryBytes(const SpaceEntry& entry, const DiskTree& tree);

/// What one folder shows: its largest children one by one, the others folded.
struct SpaceListing {
    DiskTree::Directory directory{};
    std::vector<SpaceEntry> entries;
    std::int64_t total = 0; ///< of all entries
};

/// Quick, however many children the folder has. `unscanned` belongs to the root of a disk only.
SpaceListing buildListing(DiskTree::Directory directory, const DiskTree& tree,
                          std::optional<std::int64_t> unscanned = {});

} // namespace norvale
