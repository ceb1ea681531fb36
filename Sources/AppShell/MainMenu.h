#pragma once

#include "MainWindowController.h"

#include <Views/Menu.h>

namespace norvale {

/// The menus of the menu bar as they are now: the section on screen is checked.
std::vector<MenuItem> mainMenu(const AppContext& context, MainWindowController& window);

} // namespace norvale
