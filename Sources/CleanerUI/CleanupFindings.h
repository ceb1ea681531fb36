#pragma once

#include "OwnerResolver.h"
#include "ReviewSection.h"
#include <SectionKit/ItemSelection.h>

#include <algorithm>
#include <ranges>
#include <set>

namespace norvale {

/// A category with something to show.
struct ReviewCategory {
    std::string id;
    std::string title;
    std::vector<ReviewSection> sections; ///< of the groups that found something or are locked
    ItemList items;                      ///< of all sections
    std::int64_t freedBytes = 0;
    std::int64_t skippedForFullDisk = 0, skippedAppleSettings = 0;
};

/// What a scan found, made ready for the screens: whatever takes long with tens of thousands of items is done once,
/// here. Never changes.
class CleanupFindings {
public:
    CleanupFindings() = default;
    /// Blocks: for workers.
    CleanupFindings(CleanupScanResult result, std::shared_ptr<OwnerResolver> owners);

    const CleanupScanResult& result() const { return *result_; }
    const std::vector<ReviewCategory>& categories() const { return categories_; }
    const ReviewCategory* category(const std::string& id) const;

    const ItemList& allItems() const { return allItems_; }
    const CleanupItem& item(ItemNumber number) const { return *items_[number].item; }
    const std::shared_ptr<const ItemOwner>& owner(ItemNumber number) const { return items_[number].owner; }
    /// The items in the Finder's order of their names.
    ItemList sortedByName(const ItemList& items) const;

    /// What removing these items together frees: data that they share counts once.
    std::int64_t freedBytes(const ItemList& items) const { return sum(*items); }
    std::int64_t freedBytes(const ItemList& items, const ItemSelection& selection) const {
        return sum(*items | std::views::filter([&](ItemNumber item) { return selection.contains(item); }));
    }

    std::set<std::string> paths(const ItemSelection& selection) const;

    /// The same without the items at these paths. Blocks: for workers.
    CleanupFindings removing(const std::vector<std::string>& paths) const;
    /// The same items selected here that are selected there, where these findings were made by removing some.
    ItemSelection keptSelection(const CleanupFindings& before, const ItemSelection& selection) const;

private:
    struct Item {
        const CleanupItem* item;
        std::int64_t privateBytes;
        const FreedSpace* shared; ///< null when it shares no data
        std::shared_ptr<const ItemOwner> owner;
        std::uint32_t nameRank = 0;
    };

    ReviewCategory prepared(const CleanupCategory& category);
    void rankNames();

    std::int64_t sum(auto&& numbers) const {
        FreedSpace all;
        for (ItemNumber number : numbers) {
            const Item& item = items_[number];
            all.privateBytes += item.privateBytes;
            if (item.shared) all.merge(*item.shared);
        }
        return all.bytes();
    }

    std::shared_ptr<const CleanupScanResult> result_ = std::make_shared<const CleanupScanResult>();
    std::shared_ptr<OwnerResolver> owners_;
    std::vector<Item> items_;
    ItemList allItems_ = itemList();
    std::vector<ReviewCategory> categories_;
};

/// The name by which the user knows an item.
std::string displayName(const CleanupItem& item);

} // namespace norvale
