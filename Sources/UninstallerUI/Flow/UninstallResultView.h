#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The last page of an uninstall: what became of each app, and the way back.
struct UninstallResultView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
