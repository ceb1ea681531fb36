#pragma once

#include "SpaceListing.h"
#include "SpaceSelection.h"

#include <cstdint>
#include <optional>
#include <variant>
#include <vector>

namespace norvale {

/// The children of a folder that are too small for an arc of their own.
struct OtherItems {
    DiskTree::Directory parent;
    std::int64_t count = 0;
    std::int64_t bytes = 0;
    bool operator==(const OtherItems&) const = default;
};

using SunburstContent = std::variant<SpaceSelection, OtherItems, UnscannedSpace>;

/// One arc.
struct SunburstSegment {
    SunburstContent content;
    int depth = 1;             ///< its ring: 1 for the children of the centre, 2 for theirs
    double start = 0, end = 0; ///< fractions of a full turn
    std::int64_t size = 0;
    int family = 0; ///< which arc of the first ring it belongs to; -1 for the other items there

    double span() const { return end - start; }
    const SpaceSelection* item() const { return std::get_if<SpaceSelection>(&content); }
};

/// A folder as rings around a centre: each child's arc is as long as its share of the folder.
struct SunburstLayout {
    static constexpr int defaultDepth = 4;
    static constexpr double minimumArc = 0.002;

    DiskTree::Directory center{};
    std::int64_t total = 0; ///< the full turn
    int depth = defaultDepth;
    std::vector<SunburstSegment> segments; ///< each followed by those inside it

    std::optional<std::size_t> segmentIndex(int ring, double angle) const;
    std::optional<std::size_t> segmentIndex(const SpaceSelection& item) const;
};

/// `unscanned` belongs to the root of a disk only.
SunburstLayout layoutSunburst(DiskTree::Directory center, const DiskTree& tree,
                              std::optional<std::int64_t> unscanned = {}, int depth = SunburstLayout::defaultDepth);

} // namespace norvale
