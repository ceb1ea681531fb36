#pragma once

#include "ModulePalette.h"

namespace norvale {

/// The pane of glass under a section's or a help topic's button: it fills the room it gets and lights up when selected.
struct GlassTileButtonStyle {
    bool isSelected;
    double cornerRadius;
    View body(const ButtonConfiguration& configuration, Context& context) const;
};

/// The small glossy icon inside such a tile.
struct ModuleIconTile {
    std::string symbol;
    double size;
    ModulePalette palette;
    bool isProminent = false;
    View body(Context& context) const;
};

} // namespace norvale
