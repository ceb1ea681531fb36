#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The sheet that leads through an uninstall. Its size is fixed, and only its buttons close it.
struct UninstallFlowView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
