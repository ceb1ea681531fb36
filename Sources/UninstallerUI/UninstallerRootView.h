#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The screen of the Uninstaller section.
struct UninstallerRootView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
