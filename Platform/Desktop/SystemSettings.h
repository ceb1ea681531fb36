#pragma once

#include <string>

#include <Views/View.h>

namespace mac {

/// What System Settings would show at an address such as
/// "x-apple.systempreferences:com.apple.LoginItems-Settings.extension".
struct SystemSettingsView {
    std::string url;
    View body(Context& context) const;
};

} // namespace mac
