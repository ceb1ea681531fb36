#pragma once

#include "PerformanceSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What the last measurement found, and what can be done about it.
struct PerformanceOverview {
    PerformanceSession& session;
    View body(Context& context) const;
};

/// The app that is being quit, or what came of the last one.
struct QuitStatusView {
    PerformanceSession& session;
    View body(Context& context) const;
};

} // namespace norvale
