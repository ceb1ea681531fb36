#pragma once

#include "Views.h"

namespace norvale {

/// Nothing but the label, which has a look of its own when it is disabled.
struct BareButtonStyle {
    View body(const ButtonConfiguration& configuration, Context&) const {
        return configuration.label.brightness(configuration.isPressed ? -0.08 : 0);
    }
};

} // namespace norvale
