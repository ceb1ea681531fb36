#pragma once

#include "MaintenanceReport.h"

#include <Tasks/Task.h>

namespace norvale::IconCache {

/// Asks the system to forget the icons of apps and waits until it has, at most 5 seconds. The report has one step.
mac::Task<MaintenanceReport> clear();

} // namespace norvale::IconCache
