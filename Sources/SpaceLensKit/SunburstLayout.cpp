/*
 * Turns a folder into a flat list of arcs for a ring chart. The children of a folder share its arc
 * in proportion to their allocated bytes, and those that can be opened are laid out in turn, one
 * ring further out. A folder's arc is added before the arcs inside it, so the list runs depth
 * first. Children too small to draw are summed up in one arc after their larger siblings. Lookups
 * by position or by item go through the list from the front.
 */
#include "SunburstLayout.h"

#include "SpaceNavigation.h"

#include <algorithm>

namespace norvale {
namespace {

/// The arc that the children of a folder share.
struct Ring {
    DiskTree::Directory directory;
    int depth = 1;
    int family = 0;
    std::int64_t size = 0;
    std::int64_t unscanned = 0;
    double start = 0, span = 1;

    // A folder of 1000 bytes on the full turn gives a child of 250 bytes an arc of 0.25. Inside
    // that, an item of 100 bytes gets 100 * 0.25 / 250 = 0.1.
    double share(std::int64_t bytes) const { return static_cast<double>(bytes) * span / static_cast<double>(size); }
};

class Builder {
public:
    Builder(const DiskTree& tree, SunburstLayout& layout) : tree_(tree), layout_(layout) {}

    void add(const Ring& ring) {
        // The depth ends the recursion, and the check of the size keeps share() from dividing by
        // zero.
        if (ring.depth > layout_.depth || ring.size < 1) return;
        OtherItems others{ring.directory};
        auto entries = largeEntries(ring, others);
        auto at = ring.start;
        int ownCount = 0;
        for (const auto& entry : entries) {
            auto bytes = entryBytes(entry, tree_);
            // The first ring hands out the families in order of size; deeper rings keep the one
            // they descend from.
            auto family = ring.depth == 1 ? ownCount++ : ring.family;
            auto end = at + ring.share(bytes);
            addEntry(entry, ring, {.depth = ring.depth, .start = at, .end = end, .size = bytes, .family = family});
            at = end;
        }
        if (others.bytes == 0) return;
        layout_.segments.push_back({.content = others,
                                    .depth = ring.depth,
                                    .start = at,
                                    .end = at + ring.share(others.bytes),
                                    .size = others.bytes,
                                    .family = ring.depth == 1 ? -1 : ring.family});
    }

private:
    /// What gets an arc of its own, largest first. Only these are put in order.
    std::vector<SpaceEntry> largeEntries(const Ring& ring, OtherItems& others) const {
        std::vector<DiskTree::Item> large;
        auto consider = [&](DiskTree::Item item, std::int64_t bytes) {
            if (bytes <= 0) return;
            // The minimum is a part of the full turn, not of the folder: on a quarter turn a child
            // needs 0.002 / 0.25 = 0.8% of the folder's bytes.
            if (ring.share(bytes) >= SunburstLayout::minimumArc) {
                large.push_back(item);
            } else {
                ++others.count;
                others.bytes += bytes;
            }
        };
        for (auto each : tree_.subdirectories(ring.directory))
            if (!tree_.directoryState(each).contains(DirectoryState::removed))
                consider(each, tree_.directoryAllocatedBytes(each));
        for (auto each : tree_.directoryFiles(ring.directory)) // a removed one has no bytes
            consider(each, tree_.fileAllocatedBytes(each));
        tree_.sort(large);

        std::vector<SpaceEntry> entries(large.begin(), large.end());
        if (ring.unscanned <= 0) return entries;
        if (ring.share(ring.unscanned) < SunburstLayout::minimumArc) {
            ++others.count;
            others.bytes += ring.unscanned;
            return entries;
        }
        // The entries are in falling order by now, so the unscanned space goes before the first
        // smaller one and after equal ones.
        auto place = std::ranges::find_if(
            entries, [&](const SpaceEntry& entry) { return entryBytes(entry, tree_) < ring.unscanned; });
        entries.insert(place, UnscannedSpace{ring.unscanned});
        return entries;
    }

    void addEntry(const SpaceEntry& entry, const Ring& ring, SunburstSegment segment) {
        auto* item = std::get_if<DiskTree::Item>(&entry);
        if (!item) {
            segment.content = std::get<UnscannedSpace>(entry);
            layout_.segments.push_back(segment);
            return;
        }
        segment.content = SpaceSelection{*item, ring.directory};
        layout_.segments.push_back(segment);
        auto* folder = std::get_if<DiskTree::Directory>(item);
        if (!folder || !SpaceNavigation::canOpen(*folder, tree_)) return;
        add({.directory = *folder,
             .depth = ring.depth + 1,
             .family = segment.family,
             .size = segment.size,
             .start = segment.start,
             .span = segment.span()});
    }

    const DiskTree& tree_;
    SunburstLayout& layout_;
};

} // namespace

// An arc includes its start but not its end, so an angle on the border of two neighbours belongs
// to the later one.
std::optional<std::size_t> SunburstLayout::segmentIndex(int ring, double angle) const {
    auto found = std::ranges::find_if(segments, [&](const SunburstSegment& each) {
        return each.depth == ring && each.start <= angle && angle < each.end;
    });
    return found == segments.end() ? std::nullopt : std::optional<std::size_t>(found - segments.begin());
}

// The parent has to be the same too. An item that was counted among the smaller ones has no arc
// and gives nothing.
std::optional<std::size_t> SunburstLayout::segmentIndex(const SpaceSelection& item) const {
    auto found = std::ranges::find(segments, SunburstContent(item), &SunburstSegment::content);
    return found == segments.end() ? std::nullopt : std::optional<std::size_t>(found - segments.begin());
}

SunburstLayout layoutSunburst(DiskTree::Directory center, const DiskTree& tree, std::optional<std::int64_t> unscanned,
                              int depth) {
    // A negative amount counts as none, so it can't shrink the full turn.
    auto more = std::max<std::int64_t>(0, unscanned.value_or(0));
    SunburstLayout layout{.center = center, .total = tree.directoryAllocatedBytes(center) + more, .depth = depth};
    Builder(tree, layout).add({.directory = center, .size = layout.total, .unscanned = more});
    return layout;
}

} // namespace norvale
