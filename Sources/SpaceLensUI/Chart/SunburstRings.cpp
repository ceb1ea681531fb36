/*
 * Converts between arcs, given as a ring and fractions of a turn, and points in a view. The
 * constructor fixes the radii, outline() goes from arc to points and hit() goes the other way, so
 * a change to the geometry of one has to be matched in the other.
 */
#include "SunburstRings.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace norvale {

// A view of 400 by 300 gets radii of 146 outside and 43.8 inside, which leaves 25.55 for each of
// four rings.
SunburstRings::SunburstRings(Size size, int ringCount) : center{size.width / 2, size.height / 2} {
    constexpr double leastRadius = 40;
    double outer = std::min(size.width, size.height) / 2 - 4;
    inner = outer * 0.3;
    if (outer < leastRadius) {
        outer = leastRadius;
        inner = 12;
    }
    width = (outer - inner) / std::max(ringCount, 1);
}

// Runs along the outer edge and back along the inner one, in steps of about two degrees: a quarter
// turn takes 45.
ShapePath SunburstRings::outline(const SunburstSegment& segment) const {
    constexpr double gap = 1; // between neighbours
    const double near = inner + (segment.depth - 1) * width + gap / 2, far = near + width - gap;
    const int steps = std::max(2, static_cast<int>(segment.span() * 180));
    const double turn = 2 * std::numbers::pi, start = turn * segment.start, span = turn * segment.span();
    ShapePath path;
    auto add = [&](double radius, int step) {
        // The gap is as wide outside as inside, but leaves at least half of a thin arc.
        const double margin = std::min(gap / 2 / radius, span / 4);
        const double angle = start + margin + step * (span - 2 * margin) / steps;
        const Point to{center.x + radius * std::sin(angle), center.y - radius * std::cos(angle)};
        path.isEmpty() ? path.move(to) : path.line(to);
    };
    for (int step = 0; step <= steps; ++step)
        add(far, step);
    for (int step = steps; step >= 0; --step)
        add(near, step);
    return path.close();
}

SunburstRings::Hit SunburstRings::hit(Point point, const SunburstLayout& layout) const {
    const auto [x, y] = point - center;
    const double distance = std::hypot(x, y);
    if (distance < inner) return Center();
    const int ring = static_cast<int>((distance - inner) / width) + 1;
    // Zero at the top and growing clockwise. Straight left gives -0.25, which becomes 0.75.
    double turn = std::atan2(x, -y) / (2 * std::numbers::pi);
    if (turn < 0) turn += 1;
    if (auto segment = layout.segmentIndex(ring, turn); segment && ring <= layout.depth) return *segment;
    return Outside();
}

} // namespace norvale
