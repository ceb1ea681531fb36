#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The Cleanup section: one screen for each phase of its session.
struct CleanerRootView {
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
