#pragma once

#include "ModulePalette.h"

namespace norvale {

/// The palette of the screen; every themed control reads it from here.
inline const EnvironmentKey<ModulePalette> modulePalette{ModulePalette::app};

/// Gives the views inside a section's colours and the kit's toggles. Sheets and first run use it alone.
struct ModulePaletteStyle {
    ModulePalette palette;
    View body(View content, Context& context) const;
};

/// The root of every section's screen: the section's palette, the whole window, and empty places that move it.
struct ModuleScreen {
    ModulePalette palette;
    View body(View content, Context& context) const;
};

} // namespace norvale
