#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The screen of Disk Anatomy. It keeps no state of its own: all it shows is the session's.
struct SpaceLensRootView {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
