#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The selected app with all its files, and what of it can be removed.
struct AppDetailView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
