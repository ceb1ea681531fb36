#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Leftovers by the identifier of the app that is gone.
struct LeftoverTable {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
