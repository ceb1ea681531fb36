#pragma once

#include "OwnerRow.h"
#include "PresetControl.h"

namespace norvale {

/// The items of one owner, rule by rule.
struct OwnerDetail {
    const ReviewOwner& owner;
    CleanupSession& session;
    PresetBinding preset;
    View body(Context& context) const;
};

} // namespace norvale
