/*
 * Owns the helper's controller and the maintenance session, and gives the shell access to them
 * through the EditionExtras interface.
 */
#pragma once

#include <AppShell/EditionExtras.h>
#include <HelperClient/HelperController.h>
#include <MaintenanceUI/MaintenanceSession.h>

namespace norvale {

/// The extras of the direct edition. Made once, before the shell starts.
class DirectExtras : public EditionExtras {
public:
    void start() override;
    void refresh() override { helper_.refresh(); }
    void limitWaitsForHelper() override;

    View debugView() override;
    View maintenanceView() override;

    // The cleaner and the uninstall provider are the same controller, lent by reference, so
    // neither may be used after this object is gone.
    SystemCleaner& systemCleaner() override { return helper_; }
    UninstallHelperProvider& uninstallHelper() override { return helper_; }
    std::shared_ptr<LaunchAgentSwitching> launchAgentSwitch() override;

private:
    HelperController helper_;
    // Built from helper_, which must therefore stay declared above it: members are made in this
    // order and destroyed in reverse.
    MaintenanceSession maintenance_{helper_};
};

} // namespace norvale
