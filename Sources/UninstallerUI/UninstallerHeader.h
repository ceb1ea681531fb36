#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What the section found, and what of it is shown.
struct UninstallerHeader {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
