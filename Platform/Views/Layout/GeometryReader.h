#pragma once

#include <functional>

#include "View.h"

namespace mac {

/// Takes all the room that it is offered and describes its content from that size:
///
///     GeometryReader([=](Size size) { return Chart{values}.frame(size.width, size.width / 2); })
struct GeometryReader : View {
    explicit GeometryReader(std::function<View(Size size)> content);
};

} // namespace mac
