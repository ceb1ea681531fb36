#pragma once

#include <Views/View.h>

namespace mac::settings {

/// The apps that open when the person logs in, and the way to add one.
struct OpenAtLogin {
    View body(Context& context) const;
};

} // namespace mac::settings
