#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Says why the scan failed.
struct CleanerFailedView {
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
