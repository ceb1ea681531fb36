#pragma once

#include <functional>

#include "Canvas.h"
#include "View.h"

namespace mac {

/// Free drawing in all the room that it is given:
///
///     Drawing([=](Canvas& canvas, Size size) { canvas.stroke(wave(size), palette.text); })
struct Drawing : View {
    explicit Drawing(std::function<void(Canvas& canvas, Size size)> draw);
};

} // namespace mac
