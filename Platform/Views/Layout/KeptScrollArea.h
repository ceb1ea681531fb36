#pragma once

#include <memory>

#include "ScrollArea.h"
#include "Scrolling.h"

namespace mac {

/// A `ScrollArea` whose place is kept by the caller.
struct KeptScrollArea {
    ScrollOptions options;
    View content;
    std::shared_ptr<Scrolling> scrolling;

    View body(Context& context) const;
};

} // namespace mac
