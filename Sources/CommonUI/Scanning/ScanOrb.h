#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// The large round button that starts a scan; the button's label is its text.
struct ScanOrbButtonStyle {
    View body(const ButtonConfiguration& configuration, Context& context) const;
};

/// The glossy disc in the colours of the screen.
struct OrbSurface {
    double diameter;
    bool glows;
    View body(Context& context) const;
};

} // namespace norvale
