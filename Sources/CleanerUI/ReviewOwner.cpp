#include "ReviewOwner.h"

#include <Text/Compare.h>
#include <Text/Localized.h>

#include <unordered_map>

namespace norvale {
namespace {

ReviewOwner lockedOwner(std::shared_ptr<const CleanupGroup> group) {
    return {ItemOwner{.id = "locked:" + group->rule.id, .name = mac::localized(group->rule.title)}, {}, group};
}

/// An app that one rule knows as installed is installed for all.
int descriptionScore(const ItemOwner& owner) { return (owner.isNotInstalled ? 0 : 2) + (owner.icon ? 1 : 0); }

class Grouping {
public:
    explicit Grouping(const CleanupFindings& findings) : findings_(findings) {}

    void add(const ReviewSection& section) {
        std::unordered_map<std::string_view, std::vector<ItemNumber>> itemsByOwner;
        std::vector<const ItemOwner*> found;
        for (ItemNumber item : *section.items) {
            const ItemOwner& owner = *findings_.owner(item);
            auto& items = itemsByOwner[owner.id];
            if (items.empty()) found.push_back(&owner);
            items.push_back(item);
        }
        for (const ItemOwner* owner : found) {
            const ItemList items = itemList(std::move(itemsByOwner[owner->id]));
            ownerLike(*owner).sections.push_back({section.group, items, findings_.sortedByName(items)});
        }
    }

    std::vector<ReviewOwner> finish() {
        for (ReviewOwner& owner : owners_) {
            std::vector<ItemNumber> items;
            for (const ReviewSection& section : owner.sections)
                items.insert(items.end(), section.items->begin(), section.items->end());
            owner.items = itemList(std::move(items));
            owner.freedBytes = findings_.freedBytes(owner.items);
        }
        std::ranges::stable_sort(owners_, {},
                                 [](const ReviewOwner& owner) { return std::pair(owner.isOther, -owner.freedBytes); });
        return std::move(owners_);
    }

private:
    ReviewOwner& ownerLike(const ItemOwner& description) {
        const auto [place, isNew] = placeOfID_.try_emplace(description.id, owners_.size());
        if (isNew) owners_.push_back({description});
        ReviewOwner& owner = owners_[place->second];
        if (descriptionScore(description) > descriptionScore(owner)) static_cast<ItemOwner&>(owner) = description;
        return owner;
    }

    const CleanupFindings& findings_;
    std::vector<ReviewOwner> owners_;
    std::unordered_map<std::string, std::size_t> placeOfID_;
};

} // namespace

std::vector<ReviewOwner> reviewOwners(const CleanupFindings& findings, const std::vector<ReviewSection>& sections) {
    Grouping grouping(findings);
    std::vector<ReviewOwner> locked;
    for (const ReviewSection& section : sections) {
        if (isLocked(*section.group))
            locked.push_back(lockedOwner(section.group));
        else
            grouping.add(section);
    }
    std::vector<ReviewOwner> owners = grouping.finish();
    std::ranges::move(locked, std::back_inserter(owners));
    return owners;
}

std::vector<ReviewOwner> sortedByName(std::vector<ReviewOwner> owners) {
    const auto rest = std::ranges::find_if(owners, [](auto& owner) { return owner.isOther || owner.isLocked(); });
    std::vector<ReviewOwner> apps(std::move_iterator(owners.begin()), std::move_iterator(rest));
    mac::sortLikeFinder(apps, &ReviewOwner::name);
    std::ranges::move(apps, owners.begin());
    return owners;
}

} // namespace norvale
