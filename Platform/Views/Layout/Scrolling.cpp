/*
 * Holds the arithmetic of scrolling, apart from any element: the range of offsets, the limiting of
 * each move to it, and the steps for keys. Steps may overshoot, since `moveTo` limits them.
 */
#include "Scrolling.h"

#include <algorithm>

namespace mac {

Point Scrolling::furthest() const {
    return {std::max(0.0, content.width - visible.width), std::max(0.0, content.height - visible.height)};
}

bool Scrolling::moveTo(Point to) {
    auto most = furthest();
    Point next{std::clamp(to.x, 0.0, most.x), std::clamp(to.y, 0.0, most.y)};
    if (next == offset) return false;
    offset = next;
    return true;
}

double scrollPage(double visible) { return visible * 0.9; }

std::optional<double> scrollStep(Key key, double visible) {
    switch (key) {
    case Key::up: return -40;
    case Key::down: return 40;
    case Key::pageUp: return -scrollPage(visible);
    case Key::pageDown: return scrollPage(visible);
    // Infinite steps need no knowledge of the content: limited by `moveTo`, they end exactly at
    // its beginning or end.
    case Key::home: return -infinity;
    case Key::end: return infinity;
    default: return std::nullopt;
    }
}

} // namespace mac
