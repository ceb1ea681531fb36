#pragma once

#include "PerformanceSnapshot.h"

#include <Tasks/Task.h>

/// Measures the Mac.
namespace norvale::PerformanceScanner {

/// Takes a little more than three seconds, away from the main thread. Nothing when the task was cancelled meanwhile.
mac::Task<std::optional<PerformanceSnapshot>> measure();

} // namespace norvale::PerformanceScanner
