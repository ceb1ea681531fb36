#pragma once

#include "PrivacySession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen. It keeps no state of its own: all it shows is the session's.
struct PrivacyRootView {
    PrivacySession& session;
    View body(Context& context) const;
};

} // namespace norvale
