#pragma once

#include "Theme.h"

namespace norvale {

/// Separates: one point thick, as long as there is room.
struct ThemeLine {
    bool vertical = false;

    View body(Context&) const {
        return View(Theme::separator).frame(vertical ? Frame{.width = 1} : Frame{.height = 1});
    }
};

} // namespace norvale
