#pragma once

#include "MaintenanceSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// A card with a task, what came of it, and the control that runs it.
struct MaintenanceTaskRow {
    MaintenanceSession& session;
    MaintenanceTask task;
    View body(Context& context) const;
};

} // namespace norvale
