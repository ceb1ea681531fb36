#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What apps that are gone have left behind.
struct LeftoversView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
