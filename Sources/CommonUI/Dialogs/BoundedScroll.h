#pragma once

#include "Views.h"

namespace norvale {

/// As high as its content up to a limit, beyond which it scrolls.
struct BoundedScroll {
    double maxHeight;
    View content;
    View body(Context& context) const;
};

} // namespace norvale
