#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// One category of the results: how much it holds, and a checkbox for all of it. A click opens its review.
struct CategoryCard {
    const ReviewCategory& category;
    CleanupSession& session;
    View body(Context& context) const;
};

} // namespace norvale
