#pragma once

#include "View.h"

namespace mac {

/// Never gets lower while it is shown: when entries leave a list, the others stay where they are under the pointer.
///
///     View(BoundedScroll{380, rows}).modifier(KeptHeight{})
struct KeptHeight {
    View body(View content, Context& context) const;
};

} // namespace mac
