#pragma once

#include "PrivacySession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The traces of one place, each with its amount and a box if it can be removed.
struct PrivacySourceDetail {
    PrivacySession& session;
    const PrivacySource& source;
    View body(Context& context) const;
};

} // namespace norvale
