#pragma once

#include "Theme.h"

namespace norvale {

/// The pane behind cards, notices and controls: the platform's glass with light on its edge.
inline View glassPane(const Shape& shape) { return glass(shape).overlay(shape.strokeBorder(Theme::glassEdge)); }

} // namespace norvale
