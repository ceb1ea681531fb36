#pragma once

#include "DuplicatesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen.
struct DuplicatesRootView {
    DuplicatesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
