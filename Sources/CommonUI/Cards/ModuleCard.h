#pragma once

#include "ModulePaletteStyle.h"

namespace norvale {

/// Cards in as many columns as fit.
struct ModuleCardGrid {
    double minimumColumnWidth;
    double maximumColumnWidth = infinity;
    Children content;
    View body(Context& context) const;
};

/// The look of a card: `VStack(…).modifier(ModuleCard{.isSelected = session.isSelected(item)})`.
struct ModuleCard {
    bool isSelected = false;
    /// Of the whole card, its padding included.
    std::optional<double> minHeight;
    View body(View content, Context& context) const;
};

} // namespace norvale
