/*
 * Adds up sizes and makes removal requests from the tree of categories, groups and items. Freed
 * space is merged over all chosen items before it is turned into bytes, because data that items
 * share can't be counted item by item. Sizes on disk are simply added. Paths handed to
 * freedBytesOfPaths and removing are standardized first and then looked up by the items' own
 * paths.
 */
#include "CleanupScanResult.h"

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <Text/Compare.h>

#include <unordered_set>

namespace norvale {
namespace {

using PathSet = std::unordered_set<std::string>;

// Only the given paths are brought into standard form; the items' paths are compared as they are.
PathSet standardizedPaths(const std::vector<std::string>& paths) {
    PathSet standardized;
    for (const std::string& path : paths)
        standardized.insert(standardizedPath(path));
    return standardized;
}

/// The freed space of all items that pass, taken together.
template <class Groups>
std::int64_t combinedBytes(const Groups& groups, auto isIncluded) {
    // Adding each item's freedBytes would miss what only goes when all its holders go. Two items
    // with 1 MB of their own that share 10 MB free 1 MB each when removed alone, but 12 MB
    // together.
    FreedSpace all;
    for (const CleanupGroup& group : groups)
        for (const CleanupItem& item : group.items)
            if (isIncluded(item)) all.merge(item.freedSpace);
    return all.bytes();
}

std::int64_t combinedBytes(const std::vector<CleanupCategory>& categories, auto isIncluded) {
    // References spare copying the groups with all their items. They turn back into groups in the
    // loop of the overload above.
    std::vector<std::reference_wrapper<const CleanupGroup>> groups;
    for (const CleanupCategory& category : categories)
        groups.insert(groups.end(), category.groups.begin(), category.groups.end());
    return combinedBytes(groups, isIncluded);
}

constexpr auto everyItem = [](const CleanupItem&) { return true; };

/// The apps that must not run while the item is removed.
std::vector<std::string> ownerBundleIDs(const CleanupRule& rule, const OwnerEntry* owner) {
    std::vector<std::string> identifiers = rule.apps;
    if (owner && owner->app) identifiers.push_back(*owner->app);
    if (owner && owner->usedBy) identifiers.insert(identifiers.end(), owner->usedBy->begin(), owner->usedBy->end());

    std::unordered_set<std::string> seen;
    // Identifiers that differ only in case count as one, and the first spelling stays: the rule's
    // apps come before those of the owner.
    std::erase_if(identifiers,
                  [&](const std::string& identifier) { return !seen.insert(mac::lowercased(identifier)).second; });
    return identifiers;
}

} // namespace

bool CleanupItem::isInTrash() const { return mac::lastComponent(root) == ".Trash"; }

std::int64_t CleanupItem::combinedFreedBytes(const std::vector<CleanupItem>& items) {
    return FreedSpace::combinedBytes(items | std::views::transform(&CleanupItem::freedSpace));
}

// No set at all means every item, while an empty set means none. The selected paths must be
// spelled just like the items' paths, as they aren't standardized here. A root item asks for its
// contents only, so that the folder itself stays.
std::vector<DeletionRequest> CleanupGroup::deletionRequests(const std::optional<std::set<std::string>>& selectedPaths,
                                                            const OwnerTable& owners) const {
    std::vector<DeletionRequest> requests;
    for (const CleanupItem& item : items) {
        if (selectedPaths && !selectedPaths->contains(item.path)) continue;
        requests.push_back({
            .url = item.path,
            .root = item.root,
            .contentsOnly = item.isRootItem,
            .mode = rule.deleteMode == CleanupRule::DeleteMode::trash ? DeletionMode::trash : DeletionMode::remove,
            .ownerBundleIDs = ownerBundleIDs(rule, owners.owner(item.path)),
            .expectedBytes = item.freedBytes,
        });
    }
    return requests;
}

std::int64_t CleanupCategory::freedBytes() const { return combinedBytes(groups, everyItem); }

// Adds what was counted for each item without merging shared data, so it can differ from
// freedBytes.
std::int64_t CleanupScanResult::onDiskBytes() const {
    std::int64_t bytes = 0;
    for (const CleanupCategory& category : categories)
        for (const CleanupGroup& group : category.groups)
            for (const CleanupItem& item : group.items)
                bytes += item.totals.allocatedBytes;
    return bytes;
}

std::int64_t CleanupScanResult::freedBytes() const { return combinedBytes(categories, everyItem); }

std::int64_t CleanupScanResult::freedBytesOfPaths(const std::vector<std::string>& paths) const {
    const PathSet chosen = standardizedPaths(paths);
    return combinedBytes(categories, [&](const CleanupItem& item) { return chosen.contains(item.path); });
}

// Works on a copy and leaves this result as it was. Groups and categories that become empty stay,
// with their status and counts.
CleanupScanResult CleanupScanResult::removing(const std::vector<std::string>& paths) const {
    const PathSet removed = standardizedPaths(paths);
    CleanupScanResult rest = *this;
    for (CleanupCategory& category : rest.categories)
        for (CleanupGroup& group : category.groups)
            std::erase_if(group.items, [&](const CleanupItem& item) { return removed.contains(item.path); });
    return rest;
}

} // namespace norvale
