#pragma once

#include <CommonUI/Views.h>
#include <HelperClient/HelperController.h>

namespace norvale {

/// Runs the harmless maintenance tasks through the helper and shows what came of each step.
struct MaintenanceDebugCard {
    HelperController& helper;

    View body(Context& context) const;
};

} // namespace norvale
