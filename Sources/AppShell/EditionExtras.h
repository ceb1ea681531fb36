#pragma once

#include <CleanupEngine/SystemCleaner.h>
#include <CommonUI/Views.h>
#include <LoginItemsKit/LaunchAgentSwitching.h>
#include <UninstallerKit/UninstallHelper.h>

#include <memory>

namespace norvale {

/// What exists only in the direct edition: the privileged helper and the Maintenance section. Main thread.
class EditionExtras {
public:
    virtual ~EditionExtras() = default;

    /// Once, when the app has finished launching.
    virtual void start() = 0;
    /// Each time the app becomes active.
    virtual void refresh() = 0;

    /// The app is to quit once its work has ended: from now on it waits for the helper for a few seconds only.
    virtual void limitWaitsForHelper() = 0;

    /// For developers; no screen shows it.
    virtual View debugView() = 0;
    /// The Maintenance section.
    virtual View maintenanceView() = 0;

    virtual SystemCleaner& systemCleaner() = 0;
    virtual UninstallHelperProvider& uninstallHelper() = 0;
    virtual std::shared_ptr<LaunchAgentSwitching> launchAgentSwitch() = 0;
};

} // namespace norvale
