#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// Shows a state and reports clicks; whoever owns the state changes it.
struct ModuleCheckbox {
    enum class Mark { on, mixed, off };
    Mark state;
    std::function<void()> action;

    View body(Context& context) const;
};

} // namespace norvale
