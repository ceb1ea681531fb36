#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What was found in three columns: the categories, the owners in one of them, and the items of one owner.
struct CleanerReviewView {
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
