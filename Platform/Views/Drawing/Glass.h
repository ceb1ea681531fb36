#pragma once

#include "Shape.h"

namespace mac {

/// The platform's translucent material, cut to a shape: `.background(glass(Capsule()))`.
View glass(const Shape& shape);

/// The shadow around a translucent pane with rounded corners. Nothing of it lies beneath the pane, where it would show
/// through.
View shadowAround(double cornerRadius, Color color, double radius, double x = 0, double y = 0);

} // namespace mac
