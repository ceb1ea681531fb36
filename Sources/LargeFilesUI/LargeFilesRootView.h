#pragma once

#include "LargeFilesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen.
struct LargeFilesRootView {
    LargeFilesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
