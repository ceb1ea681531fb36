#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What a scan found, as one card for each category.
struct CleanerResultsView {
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
