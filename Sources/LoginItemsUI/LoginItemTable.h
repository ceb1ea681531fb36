#pragma once

#include "LoginItemsSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Everything that starts by itself, with a switch for each.
struct LoginItemTable {
    LoginItemsSession& session;
    View body(Context& context) const;
};

} // namespace norvale
