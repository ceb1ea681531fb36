#pragma once

#include "PerformanceSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen, with its two tabs.
struct PerformanceRootView {
    PerformanceSession& session;
    View body(Context& context) const;
};

/// Switches between them; it stands on every state of both.
struct PerformanceTabPicker {
    PerformanceSession& session;
    View body(Context& context) const;
};

} // namespace norvale
