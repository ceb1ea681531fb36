#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// A section's icon on its gradient, for headers, start screens and categories.
struct ModuleTile {
    enum class Size { small, medium, large };
    std::string symbol;
    Size size = Size::medium;
    /// The screen's own when absent.
    std::optional<ModulePalette> palette;
    View body(Context& context) const;
};

} // namespace norvale
