#pragma once

#include "State.h"
#include "View.h"

namespace mac {

/// Sets a number by dragging, by a click on the track or with the arrow keys. With a step, it moves in whole ones:
/// `Slider(level, {.maximum = 3, .step = 1})`.
struct Slider : View {
    struct Range {
        double minimum = 0, maximum = 1;
        double step = 0;
    };
    Slider(Binding<double> value, Range range);
};

} // namespace mac
