#pragma once

#include "MenuLayer.h"

namespace mac {

/// The open menus of a window, each where there is room for it. Clicks beside them close them.
struct OpenMenus {
    std::shared_ptr<MenuLayer> layer;
    View body(Context& context) const;
};

} // namespace mac
