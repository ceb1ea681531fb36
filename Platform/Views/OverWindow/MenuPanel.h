#pragma once

#include "Menu.h"
#include "MenuLayer.h"

namespace mac {

/// One open menu as it looks.
struct MenuPanel {
    std::shared_ptr<MenuLayer> layer;
    std::size_t level = 0;

    /// Between the edge and the items, and between the window's edge and the menu.
    static constexpr double padding = 5, margin = 4;
    static double heightOf(const MenuItem& item) { return item.kind == MenuItem::Kind::separator ? 11 : 22; }

    View body(Context& context) const;
};

/// "⇧⌘S"
std::string shortcutText(const KeyChord& chord);

} // namespace mac
