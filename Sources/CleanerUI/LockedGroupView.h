#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Says why the scan couldn't look into a group, and starts what helps.
struct LockedGroupView {
    GroupStatus status;
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
