#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The installed apps.
struct AppTable {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
