#pragma once

#include "SpaceLensScan.h"
#include "SpaceListing.h"
#include "SpaceRow.h"
#include "SunburstLayout.h"

#include <SafeDelete/SpaceLensLock.h>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

namespace norvale {

/// A measured place as it is shown. What a screen asks for at each redraw is worked out once and goes with the map:
/// after a removal there is a new one. Made and first used on a worker, then on the main thread only.
class SpaceMap {
public:
    /// What an open folder shows.
    struct Folder {
        SpaceRows rows;
        std::int64_t total = 0;
        std::optional<SmallerItems> smaller;
    };

    SpaceMap(SpaceLensScan scan, std::string home);

    /// No other map has it.
    std::uint64_t number() const { return number_; }
    const SpaceLensScan& scan() const { return scan_; }
    const DiskTree& tree() const { return *scan_.tree; }

    const Folder& folder(DiskTree::Directory directory) const;
    const SunburstLayout& chart(DiskTree::Directory center) const;
    std::int64_t bytes(const SpaceRow& row) const;
    /// Why the item can't be removed. Asks the disk, once.
    std::optional<SpaceLensLock> lock(const SpaceSelection& item) const;

    /// The rows inside one; null when it can't be opened. None yet when there are so many that a worker has to put them
    /// in order first (see `needsWorker`).
    SpaceRows children(const SpaceRow& row) const;
    bool canOpen(const SpaceRow& row) const;
    /// Whether the rows inside take longer than a person wouldn't notice.
    bool needsWorker(const SpaceRow& row) const;
    /// Blocks: for a worker.
    static SpaceRows smallerRows(const SmallerItems& smaller, const DiskTree& tree);
    void setChildren(const SpaceRow& smaller, SpaceRows rows) const;

private:
    std::optional<std::int64_t> unscanned(DiskTree::Directory directory) const;

    const std::uint64_t number_;
    const SpaceLensScan scan_;
    const std::string home_;
    mutable std::unordered_map<std::int32_t, Folder> folders_;
    mutable std::unordered_map<std::int32_t, SpaceRows> smallerRows_;
    mutable std::optional<SunburstLayout> chart_; // of the folder that was asked for last
    mutable std::unordered_map<SpaceSelection, std::optional<SpaceLensLock>> locks_;
};

} // namespace norvale
