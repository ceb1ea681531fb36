#pragma once

#include "View.h"

namespace mac {

/// For views where a click and a double click do quite different things: a click waits until no second one can come.
///
///     .modifier(ClickOrDoubleClick{[=](Point at) { select(at); }, [=](Point at) { open(at); }})
struct ClickOrDoubleClick {
    std::function<void(Point)> click, doubleClick;
    View body(View content, Context& context) const;
};

} // namespace mac
