/*
 * Keeps the checked items free of overlaps. check() ignores what a checked folder already covers,
 * and checking a folder drops the marks inside it, so totalBytes() can simply add up.
 */
#include "SpaceMarks.h"

namespace norvale {

bool SpaceMarks::coversInside(DiskTree::Directory directory, const DiskTree& tree) const {
    if (items_.empty()) return false;
    // A mark is a folder together with its parent, so the root, which has none, is not looked for.
    for (auto parent = tree.parent(directory); parent; directory = *parent, parent = tree.parent(directory))
        if (items_.contains({directory, *parent})) return true;
    return false;
}

bool SpaceMarks::covers(const SpaceSelection& item, const DiskTree& tree) const {
    return contains(item) || coversInside(item.parent, tree);
}

std::int64_t SpaceMarks::totalBytes(const DiskTree& tree) const {
    std::int64_t bytes = 0;
    for (const auto& each : items_)
        bytes += tree.itemAllocatedBytes(each.item);
    return bytes;
}

void SpaceMarks::check(const SpaceSelection& item, const DiskTree& tree) {
    if (covers(item, tree)) return;
    if (auto* folder = item.directory()) {
        std::erase_if(items_, [&](const SpaceSelection& each) {
            // Climbs from the mark's parent until it meets the folder; past the root `above` is
            // empty and the mark stays.
            std::optional above = each.parent;
            while (above && *above != *folder)
                above = tree.parent(*above);
            return above.has_value();
        });
    }
    items_.insert(item);
}

void SpaceMarks::remove(std::span<const SpaceSelection> items) {
    for (const auto& each : items)
        items_.erase(each);
}

} // namespace norvale
