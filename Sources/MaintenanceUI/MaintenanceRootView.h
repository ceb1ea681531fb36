#pragma once

#include "MaintenanceSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The Maintenance section: its tasks one below the other, each with what it mends and how it ended.
struct MaintenanceRootView {
    MaintenanceSession& session;
    View body(Context& context) const;
};

} // namespace norvale
