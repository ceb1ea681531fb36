/*
 * Sorts the selected items of a scan into lists by the way they are removed, and adds two lookup
 * tables for checks just before removal.
 */
#include "CleanBatches.h"

#include <algorithm>

namespace norvale {
namespace {

std::vector<DeletionRequest>& batchFor(const CleanupRule& rule, CleanBatches& batches) {
    using enum CleanupRule::ItemMode;
    // Comes first: whatever its item mode, a system rule's items belong to the helper.
    if (rule.isSystemRule()) return batches.system;
    if (rule.items == brokenPlists) return batches.brokenPlists;
    if (rule.items == claudeArchivedSessions) return batches.sessions;
    return batches.home;
}

} // namespace

CleanBatches CleanBatches::of(const CleanupScanResult& result, const std::set<std::string>& selectedPaths) {
    CleanBatches batches;
    for (const CleanupCategory& category : result.categories)
        for (const CleanupGroup& group : category.groups) {
            std::ranges::move(group.deletionRequests(selectedPaths, result.ownerTable),
                              std::back_inserter(batchFor(group.rule, batches)));
            for (const CleanupItem& item : group.items) {
                // Both tables take in unselected items as well. That removes nothing, since only
                // the request lists say what goes.
                if (item.isInTrash()) batches.trashed.emplace(item.path, item.fileID);
                if (group.rule.items != CleanupRule::ItemMode::olderVersions) continue;
                // An item may have no known owner; the rule's title then stands in for the name.
                const OwnerEntry* owner = result.ownerTable.owner(item.path);
                batches.versions.emplace(item.path,
                                         OlderVersions::Found{group.rule, owner ? owner->name : group.rule.title});
            }
        }
    return batches;
}

} // namespace norvale
