#pragma once

#include "SampleSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen. It keeps no state of its own: all it shows is the session's.
struct SampleRootView {
    SampleSession& session;
    View body(Context& context) const;
};

} // namespace norvale
