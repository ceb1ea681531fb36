/*
 * Draws the triangle of an outline row as a plain button that calls toggle, or leaves its space
 * blank.
 */
#include "Outline.h"

#include "EnvironmentKeys.h"
#include "Shape.h"

namespace mac {

View OutlineTriangle::body(Context&) const {
    constexpr double step = 14, width = 12;
    // Stays for items that can't be opened: as wide as the button, so that cells of one depth line
    // up.
    View triangle = View(Color::clear).frame(width, width);
    if (isExpandable)
        triangle = View(Button(Symbol(isExpanded ? "chevron.down" : "chevron.right")
                              .font(Font::system(9, Weight::bold))
                              .foreground(Color::secondary)
                              .frame(width, 20)
                              .contentShape(Rectangle()),
                          toggle))
                       .buttonStyle(PlainButtonStyle{})
                       .accessibilityLabel(isExpanded ? "Close" : "Open");
    // Depth 2 gives 14 * 2 = 28.
    return triangle.padding({.leading = step * depth});
}

} // namespace mac
