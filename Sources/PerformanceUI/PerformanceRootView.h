#pragma once

#include "PerformanceSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen.
struct PerformanceRootView {
    PerformanceSession& session;
    View body(Context& context) const;
};

} // namespace norvale
