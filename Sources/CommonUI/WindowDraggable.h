#pragma once

#include "Views.h"

namespace norvale {

/// Empty parts of the view move the window; the controls inside keep their clicks.
struct WindowDraggable {
    View body(View content, Context&) const { return content.windowDraggable(); }
};

} // namespace norvale
