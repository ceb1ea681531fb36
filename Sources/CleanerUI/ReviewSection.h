#pragma once

#include <SectionKit/ItemList.h>

#include <CleanupEngine/CleanupScanResult.h>

namespace norvale {

/// The items of one rule that are shown together: all of them, or those of one owner.
struct ReviewSection {
    std::shared_ptr<const CleanupGroup> group;
    ItemList items;               ///< in the group's order
    ItemList itemsByName = items; ///< the same in the Finder's order, where that is needed
};

/// The scan couldn't look there for want of access or of the helper.
inline bool isLocked(const CleanupGroup& group) {
    using enum GroupStatus::Kind;
    const auto kind = group.status.kind;
    return kind == needsHomeAccess || kind == needsFullDiskAccess || kind == needsHelper || kind == needsTempAccess;
}

/// What found nothing or couldn't be read has nothing to show.
inline bool isShown(const CleanupGroup& group) {
    return isLocked(group) || (group.status.kind == GroupStatus::Kind::scanned && !group.items.empty());
}

/// Whether its items are selected without the user's doing.
inline bool isSafe(const CleanupGroup& group) {
    return group.rule.selected && group.rule.risk != CleanupRule::Risk::critical &&
           group.status.kind == GroupStatus::Kind::scanned;
}

} // namespace norvale
