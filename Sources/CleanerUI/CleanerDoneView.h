#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Tells how much a clean freed, and what it left.
struct CleanerDoneView {
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
