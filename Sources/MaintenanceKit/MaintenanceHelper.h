#pragma once

#include "MaintenanceReport.h"

#include <Tasks/Task.h>

namespace norvale {

/// The way to the privileged helper. Main thread.
class MaintenanceHelper {
public:
    virtual ~MaintenanceHelper() = default;

    /// Registered, allowed and answering.
    virtual bool isHelperReady() const = 0;
    /// Registered and allowed, but not answering.
    virtual bool isHelperNotStarted() const = 0;
    /// Registers the helper; the system may ask the user to allow it.
    virtual void installHelper() = 0;
    /// Every failure comes back as a report.
    virtual mac::Task<MaintenanceReport> runMaintenance(MaintenanceRequest request) = 0;
};

} // namespace norvale
