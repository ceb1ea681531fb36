#include "BoundedScroll.h"

namespace norvale {

View BoundedScroll::body(Context&) const {
    View whole = content.fixedSize(false, true).frame({.maxWidth = infinity, .alignment = Alignment::leading});
    // An unseen copy gives the area its height. The bar stands beside it, in the margin of the sheet.
    constexpr double barWidth = 14;
    return whole.hidden()
        .frame({.maxHeight = maxHeight, .alignment = Alignment::top})
        .fixedSize(false, true)
        .overlay(ScrollArea(whole.padding({.trailing = barWidth})).padding({.trailing = -barWidth}));
}

} // namespace norvale
