#pragma once

#include <span>
#include <string_view>

#include <Views/View.h>

/// System Settings: the window that apps open with addresses such as
/// "x-apple.systempreferences:com.apple.LoginItems-Settings.extension".
namespace mac::settings {

/// One page. A new one is an entry of the table in Panes.cpp.
struct SettingsPane {
    std::string_view group; ///< the heading that it stands under at the side
    std::string_view title;
    std::string_view address; ///< what follows the colon
    std::string_view symbol;
    Color color;
    View (*content)();
};

std::span<const SettingsPane> panes();

/// The page for an address, else the first one.
const SettingsPane& paneAt(std::string_view address);

} // namespace mac::settings
