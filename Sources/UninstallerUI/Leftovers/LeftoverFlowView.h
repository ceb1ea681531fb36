#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The sheet that leads through removing leftovers. Only its buttons close it.
struct LeftoverFlowView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
