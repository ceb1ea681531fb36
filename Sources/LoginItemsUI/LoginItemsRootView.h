#pragma once

#include "LoginItemsSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The screen with everything that starts by itself. The host asks the session for the first scan.
struct LoginItemsRootView {
    LoginItemsSession& session;
    std::string title;
    std::optional<std::string> intro = std::nullopt;
    /// Stands at the left of the header.
    View viewPicker = {};

    View body(Context& context) const;
};

} // namespace norvale
