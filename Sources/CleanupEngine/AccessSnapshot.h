#pragma once

#include "HelperAccess.h"

namespace norvale {

/// What the app may do at the moment a scan begins.
struct AccessSnapshot {
    bool homeGranted = false;
    bool fullDiskGranted = false;
    HelperAccess helper = HelperAccess::unsupported;
    bool userTempGranted = false; ///< the temporary folder of Claude Code
};

} // namespace norvale
