#pragma once

#include <CommonUI/Views.h>
#include <SpaceLensKit/SunburstLayout.h>

#include <optional>
#include <variant>

namespace norvale {

/// Where the arcs of a chart lie in a view of some size. The turn begins at the top and runs clockwise.
struct SunburstRings {
    struct Center {};
    struct Outside {};
    /// A point is on an arc, by its number, or on none.
    using Hit = std::variant<Center, Outside, std::size_t>;

    Point center;
    double inner; ///< where the first ring begins
    double width; ///< of each ring

    SunburstRings(Size size, int ringCount);

    ShapePath outline(const SunburstSegment& segment) const;
    Hit hit(Point point, const SunburstLayout& layout) const;
};

} // namespace norvale
