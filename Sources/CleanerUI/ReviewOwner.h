#pragma once

#include "CleanupFindings.h"

namespace norvale {

/// An owner with their items of one category, or a group that the scan couldn't look into.
struct ReviewOwner : ItemOwner {
    std::vector<ReviewSection> sections;
    std::shared_ptr<const CleanupGroup> lockedGroup; ///< null for owners of items
    ItemList items = itemList();                     ///< of all sections
    std::int64_t freedBytes = 0;

    bool isLocked() const { return lockedGroup != nullptr; }

    /// The same owner with other items is another value.
    bool operator==(const ReviewOwner&) const = delete;
};

/// The largest owner first, then "Other", then the locked groups.
std::vector<ReviewOwner> reviewOwners(const CleanupFindings& findings, const std::vector<ReviewSection>& sections);

/// The same owners with the apps in the Finder's order.
std::vector<ReviewOwner> sortedByName(std::vector<ReviewOwner> owners);

} // namespace norvale
