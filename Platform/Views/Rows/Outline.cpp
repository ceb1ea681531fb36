/*
 * Draws the triangle of an outline's item, moved in by 14 for each level, so that one at depth 2
 * starts at 28.
 */
#include "Outline.h"

#include "Button.h"
#include "DisclosureGroup.h"
#include "Shape.h"

namespace mac {

View OutlineTriangle::body(Context&) const {
    constexpr double step = 14, width = 12;
    // An item that can't be opened keeps this clear square, so what follows lines up with its
    // siblings.
    View triangle = View(Color::clear).frame(width, width);
    if (isExpandable)
        triangle = View(Button(disclosureTriangle(isExpanded).frame(width, 20).contentShape(Rectangle()), toggle))
                       .buttonStyle(PlainButtonStyle{})
                       .accessibility({.label = isExpanded ? "Close" : "Open", .isExpanded = isExpanded})
                       // The arrow keys open and close.
                       .focusable(false);
    return triangle.padding({.leading = step * depth});
}

} // namespace mac
