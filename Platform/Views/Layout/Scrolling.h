#pragma once

#include <optional>

#include "Events.h"
#include "Geometry.h"

namespace mac {

/// How far a content is scrolled. Remembered by the area that shows a part of it.
struct Scrolling {
    Point offset;
    /// The whole content and the part of it that there is room for.
    Size content, visible;

    Point furthest() const;
    /// Answers whether it moved.
    bool moveTo(Point to);
    bool moveBy(Point delta) { return moveTo(offset + delta); }
};

/// How far a key scrolls a part of that height, if it does.
std::optional<double> scrollStep(Key key, double visible);
/// What is left of a page when the next one is shown.
double scrollPage(double visible);

} // namespace mac
