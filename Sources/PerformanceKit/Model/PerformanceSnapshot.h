#pragma once

#include "AppLoad.h"
#include "SleepBlocker.h"
#include "SystemFeature.h"
#include "SystemMemory.h"

#include <Data/Dates.h>
#include <FileScanKit/VolumeUsage.h>

#include <chrono>

namespace norvale {

/// One measurement of the Mac. What can't be read is absent.
struct PerformanceSnapshot {
    std::vector<AppLoad> apps;           ///< and other programs, the largest memory first
    std::vector<OpenApp> unmeasuredApps; ///< by name
    std::vector<FeatureLoad> features;   ///< only those at work
    std::optional<SystemMemory> memory;
    std::optional<VolumeUsage> disk; ///< the startup disk
    std::optional<mac::Date> bootDate;
    double awakeSeconds = 0; ///< since then, without sleep
    std::optional<std::vector<SleepBlocker>> sleepBlockers;
    std::size_t processCount = 0;
    std::size_t readableCount = 0; ///< how many of the processes could be measured
    bool hasProcessList = false;   ///< else only the open apps were looked at
    std::chrono::nanoseconds duration{};
};

} // namespace norvale
