#pragma once

#include "Views.h"

namespace norvale {

/// Draws toggles as the kit's checkbox; `ModulePaletteStyle` makes it the usual one.
struct ModuleCheckboxToggleStyle {
    View body(const ToggleConfiguration& configuration, Context& context) const;
};

} // namespace norvale
