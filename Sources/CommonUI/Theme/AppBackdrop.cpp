/*
 * Draws a slowly moving three by three mesh in the palette's two colours. The positions from
 * points() and the colours in body() are both listed row by row, so the order of the two lists
 * must stay the same.
 */
#include "AppBackdrop.h"

#include <cmath>

namespace norvale {

// Points on an edge slide only along it, so the mesh keeps filling the unit square: the top one
// stays between x 0.32 and 0.68.
std::vector<Point> AppBackdrop::points(double time) {
    double slow = std::sin(0.35 * time), slower = std::cos(0.27 * time), slowest = std::sin(0.21 * time + 1.3);
    return {
        {0, 0},
        {0.5 + 0.18 * slow, 0},
        {1, 0},
        {0, 0.45 + 0.12 * slower},
        {0.5 + 0.2 * slowest, 0.5 + 0.15 * slow},
        {1, 0.55 + 0.12 * slowest},
        {0, 1},
        {0.5 + 0.15 * slower, 1},
        {1, 1},
    };
}

View AppBackdrop::body(Context&) const {
    // Light appearance gets three quarters of the opacity: 0.62 becomes 0.465 there and stays 0.62
    // in dark.
    auto glow = [](const Color& color, double opacity) {
        return Color(color.opacity(0.75 * opacity).light, color.opacity(opacity).dark);
    };
    auto start = [&](double opacity) { return glow(palette.start, opacity); };
    auto end = [&](double opacity) { return glow(palette.end, opacity); };
    MeshGradient mesh{.columns = 3, .rows = 3, .background = Theme::background};
    mesh.colors = {start(0.62), end(0.30),   end(0.58), // top
                   end(0.30),   start(0.12), start(0.34), start(0.10), end(0.04), end(0.16)};
    return View(MovingMesh(mesh, points, {})).hitTesting(false).accessibilityHidden();
}

} // namespace norvale
