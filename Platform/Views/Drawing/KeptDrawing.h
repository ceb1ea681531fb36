#pragma once

#include <cstdint>
#include <functional>

#include "Canvas.h"
#include "View.h"

namespace mac {

/// Free drawing that takes long, such as a chart of thousands of shapes: it is painted once and kept as a picture until
/// `version` or its size changes. What changes more often goes over it, in a `Drawing` of its own.
struct KeptDrawing : View {
    KeptDrawing(std::uint64_t version, std::function<void(Canvas& canvas, Size size)> draw);
};

} // namespace mac
