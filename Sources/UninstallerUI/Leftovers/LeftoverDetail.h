#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The files of the selected leftover, and what speaks against removing them.
struct LeftoverDetail {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale
