#pragma once

#include <vector>

#include "Color.h"

class QImage;

namespace mac {

/// Colours at the points of a grid, flowing softly into each other. Points are given in rows from the top, in unit
/// coordinates; moving them bends the colours.
struct MeshGradient {
    int columns = 2, rows = 2;
    std::vector<Point> points;
    std::vector<Color> colors;
    /// What shows through translucent colours. An opaque one is cheaper to draw than a view behind the gradient.
    Color background = Color::clear;
    bool operator==(const MeshGradient&) const = default;
};

/// Fills the whole picture, finely dithered, as dark gradients show steps otherwise.
void paintMesh(const MeshGradient& mesh, ColorScheme scheme, QImage& picture);

} // namespace mac
