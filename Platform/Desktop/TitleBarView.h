#pragma once

#include <functional>
#include <string>

#include <Views/View.h>

namespace mac {

/// What stands at the top of a window: its buttons, and either the menus or the title.
struct TitleBarView {
    std::string title;
    bool hasMenus = false, hasBackground = true, isResizable = true, canMinimize = true;
    std::function<void()> close, minimize, zoom;

    static constexpr double height = 30;

    View body(Context& context) const;
};

} // namespace mac
