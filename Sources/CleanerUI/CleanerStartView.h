#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Offers the first scan, and says what it can't reach yet.
struct CleanerStartView {
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
