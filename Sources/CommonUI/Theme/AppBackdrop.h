#pragma once

#include "ModulePalette.h"

namespace norvale {

/// The soft colours behind the whole window. A new section's colours fade in.
struct AppBackdrop {
    ModulePalette palette;

    /// In unit coordinates, in rows from the top: the corners stand still, the points between them wander.
    static std::vector<Point> points(double time);
    View body(Context& context) const;
};

} // namespace norvale
