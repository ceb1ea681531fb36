#include "DirectExtras.h"

#include "HelperDebugCard.h"
#include "MaintenanceDebugCard.h"

#include <HelperClient/LaunchctlAgentSwitch.h>

namespace norvale {

void DirectExtras::start() {
    helper_.logStatus();
    helper_.checkStart();
}

View DirectExtras::debugView() {
    return VStack{{.spacing = 16}, HelperDebugCard{helper_}, MaintenanceDebugCard{helper_}};
}

std::shared_ptr<LaunchAgentSwitching> DirectExtras::launchAgentSwitch() {
    return std::make_shared<LaunchctlAgentSwitch>();
}

} // namespace norvale
