#pragma once

#include "PrivacySession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen.
struct PrivacyRootView {
    PrivacySession& session;
    View body(Context& context) const;
};

} // namespace norvale
