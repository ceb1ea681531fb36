#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// One owner in the list of the review.
struct OwnerRow {
    const ReviewOwner& owner;
    CleanupSession& session;
    /// A checkbox for all of the owner's items.
    bool showsBox;
    View body(Context& context) const;
};

/// The owner's icon, or the first letter of the name.
struct OwnerIcon {
    const ItemOwner& owner;
    double size;
    View body(Context& context) const;
};

/// Marks a rule whose items may be missed. Safe ones have no badge.
struct RiskBadge {
    CleanupRule::Risk risk;
    View body(Context& context) const;
};

/// The owner's name in the user's language.
std::string ownerTitle(const ReviewOwner& owner);

} // namespace norvale
