#pragma once

#include "Views.h"

namespace norvale {

/// A pill that opens a menu: `ModuleMenu{"Sort By", "arrow.up", [=] { return items(); }}`.
struct ModuleMenu {
    std::string title;
    /// Empty for none.
    std::string symbol;
    MenuItems content;
    View body(Context& context) const;
};

/// A menu item with a check mark when it is selected. Choosing it runs the action either way.
struct ModuleMenuChoice {
    std::string title;
    bool isSelected;
    std::function<void()> action;

    operator MenuItem() const { return {.title = title, .action = action, .isChecked = isSelected}; }
};

} // namespace norvale
