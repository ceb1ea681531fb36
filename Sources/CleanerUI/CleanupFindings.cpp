/*
 * Turns a scan result into numbered items with their owner, name rank and freed bytes, so that
 * screens can select, sort and add up by number. An item's number is its index in items_, in the
 * order of the scan. Items and sections point into the result, which is shared to keep them valid.
 * Removing items makes new findings with new numbers, and keptSelection() carries a selection
 * over.
 */
#include "CleanupFindings.h"

#include "FreedOnWorker.h"

#include <Files/Path.h>
#include <Text/Compare.h>

#include <numeric>

namespace norvale {

CleanupFindings::CleanupFindings(CleanupScanResult result, std::shared_ptr<OwnerResolver> owners) :
    result_(freedOnWorker(std::move(result))), owners_(std::move(owners)) {
    // prepared() numbers a category's items even if the category is then dropped for having no
    // sections, so the full list can only be made after this loop.
    for (const CleanupCategory& category : result_->categories)
        if (ReviewCategory shown = prepared(category); !shown.sections.empty()) categories_.push_back(std::move(shown));

    std::vector<ItemNumber> all(items_.size());
    std::iota(all.begin(), all.end(), 0);
    allItems_ = itemList(std::move(all));
    rankNames();
}

ReviewCategory CleanupFindings::prepared(const CleanupCategory& category) {
    ReviewCategory shown{.id = category.id, .title = category.title};
    std::vector<ItemNumber> listed;
    for (const CleanupGroup& group : category.groups) {
        shown.skippedForFullDisk += group.skippedForFullDisk;
        shown.skippedAppleSettings += group.skippedAppleSettings;

        std::vector<ItemNumber> numbers;
        for (const CleanupItem& item : group.items) {
            const FreedSpace& space = item.freedSpace;
            // The number must be taken before the push: with 3 items stored, the next one gets
            // number 3.
            numbers.push_back(items_.size());
            // An item that shares data counts 0 private bytes here, because sum() merges its whole
            // FreedSpace instead and would otherwise add the private part twice.
            items_.push_back({.item = &item,
                              .privateBytes = space.shared.empty() ? space.privateBytes : 0,
                              .shared = space.shared.empty() ? nullptr : &space,
                              .owner = owners_->owner(item.path, group.rule)});
        }
        if (!isShown(group)) continue;
        listed.insert(listed.end(), numbers.begin(), numbers.end());
        shown.sections.push_back({{result_, &group}, itemList(std::move(numbers))});
    }
    shown.items = itemList(std::move(listed));
    shown.freedBytes = category.freedBytes();
    return shown;
}

void CleanupFindings::rankNames() {
    std::vector<ItemNumber> order = *allItems_;
    // Names are compared once, here; sortedByName() then compares only ranks. If the order comes
    // out as 2, 0, 1, item 2 gets rank 0, item 0 rank 1 and item 1 rank 2.
    mac::sortLikeFinder(order, [this](ItemNumber number) { return displayName(item(number)); });
    for (std::uint32_t rank = 0; rank < order.size(); ++rank)
        items_[order[rank]].nameRank = rank;
}

// The pointer leads into these findings and lives no longer than they do; null when no shown
// category has the id.
const ReviewCategory* CleanupFindings::category(const std::string& id) const {
    const auto found = std::ranges::find(categories_, id, &ReviewCategory::id);
    return found == categories_.end() ? nullptr : &*found;
}

ItemList CleanupFindings::sortedByName(const ItemList& items) const {
    std::vector<ItemNumber> sorted = *items;
    std::ranges::sort(sorted, {}, [this](ItemNumber number) { return items_[number].nameRank; });
    return itemList(std::move(sorted));
}

std::set<std::string> CleanupFindings::paths(const ItemSelection& selection) const {
    std::set<std::string> paths;
    for (ItemNumber number : *allItems_)
        if (selection.contains(number)) paths.insert(item(number).path);
    return paths;
}

CleanupFindings CleanupFindings::removing(const std::vector<std::string>& paths) const {
    return {result().removing(paths), owners_};
}

// Walks both lists in step, so the items here must all occur in `before`, in the same order. With
// a, b, c, d before and b removed, c is now number 1: `old` moves from 0 past b to 2, and c takes
// over the state of old number 2.
ItemSelection CleanupFindings::keptSelection(const CleanupFindings& before, const ItemSelection& selection) const {
    ItemSelection kept(items_.size());
    ItemNumber old = 0;
    for (ItemNumber number : *allItems_) {
        while (before.item(old).path != item(number).path)
            ++old;
        kept.set(number, selection.contains(old));
    }
    return kept;
}

std::string displayName(const CleanupItem& item) { return item.isRootItem ? mac::lastComponent(item.path) : item.name; }

} // namespace norvale
