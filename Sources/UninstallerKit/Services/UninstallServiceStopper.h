#pragma once

#include "LaunchdService.h"
#include "UninstallHelper.h"

#include <LaunchdKit/LaunchdControlling.h>
#include <Tasks/Task.h>

#include <cstdint>
#include <memory>
#include <vector>

namespace norvale {

/// Stops the services of apps that are uninstalled, and starts them again when their files stay or come back. Lives
/// until its tasks have ended.
struct UninstallServiceStopper {
    std::shared_ptr<LaunchdControlling> control;       ///< for the user's own services
    std::shared_ptr<UninstallHelperOperations> helper; ///< for the system's; may be missing
    std::uint32_t uid = 0;
    bool controlsUserServices = true; ///< false in the App Store edition

    /// The user's services first, then the system's.
    mac::Task<std::vector<ServiceStopOutcome>> stop(std::vector<LaunchdService> services) const;
    /// One result for each service, in order. What an app carries inside is never started: macOS does that.
    mac::Task<std::vector<LaunchdActionResult>> start(std::vector<LaunchdService> services) const;
    /// Starts what was stopped but is still there. Answers all outcomes.
    mac::Task<std::vector<ServiceStopOutcome>> restartStopped(std::vector<ServiceStopOutcome> outcomes) const;
};

} // namespace norvale
