#pragma once

#include "PrivacySession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The places that keep traces, one of them chosen.
struct PrivacySourceList {
    PrivacySession& session;
    View body(Context& context) const;
};

} // namespace norvale
