#pragma once

#include <CommonUI/Views.h>
#include <HelperClient/HelperController.h>

namespace norvale {

/// Shows the state of the privileged helper and offers what can be done with it.
struct HelperDebugCard {
    HelperController& helper;

    struct StatusLook {
        const char* symbol;
        Color color;
        const char* text;
    };
    static StatusLook look(HelperController::Status status);

    View body(Context& context) const;
};

} // namespace norvale
