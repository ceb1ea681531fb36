#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The sheet Recently Uninstalled.
struct HistoryView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
