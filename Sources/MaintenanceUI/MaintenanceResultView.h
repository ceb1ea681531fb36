#pragma once

#include <CommonUI/Views.h>
#include <MaintenanceKit/MaintenanceReport.h>

namespace norvale {

/// What a run achieved, or a line for each step that failed.
struct MaintenanceResultView {
    MaintenanceTask task;
    MaintenanceReport report;
    View body(Context& context) const;
};

} // namespace norvale
