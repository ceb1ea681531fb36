/*
 * Connects one helper controller to the start checks and both debug cards, while the maintenance
 * page gets the session built on that same controller. The switch for launch agents doesn't use
 * the controller, and each call makes a new one.
 */
#include "DirectExtras.h"

#include "HelperDebugCard.h"
#include "MaintenanceDebugCard.h"

#include <HelperClient/LaunchctlAgentSwitch.h>
#include <HelperClient/OpenCalls.h>
#include <MaintenanceUI/MaintenanceRootView.h>

namespace norvale {

void DirectExtras::start() {
    helper_.logStatus();
    helper_.checkStart();
}

void DirectExtras::limitWaitsForHelper() {
    using namespace std::chrono_literals;
    OpenCalls::shared().limitWaits(10s);
}

View DirectExtras::debugView() {
    return VStack{{.spacing = 16}, HelperDebugCard{helper_}, MaintenanceDebugCard{helper_}};
}

View DirectExtras::maintenanceView() { return MaintenanceRootView{maintenance_}; }

std::shared_ptr<LaunchAgentSwitching> DirectExtras::launchAgentSwitch() {
    return std::make_shared<LaunchctlAgentSwitch>();
}

} // namespace norvale
