#pragma once

#include <string>

#include <Views/View.h>

namespace mac::settings {

/// All pages at the side, one of them open.
struct SettingsView {
    std::string address; ///< of the page that is open at first

    View body(Context& context) const;
};

} // namespace mac::settings
