#pragma once

#include "PerformanceSnapshot.h"

namespace norvale {

/// Writes the main figures of a measurement to the log.
void logSnapshot(const PerformanceSnapshot& snapshot);

} // namespace norvale
