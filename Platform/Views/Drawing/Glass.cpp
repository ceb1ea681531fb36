#include "Glass.h"

namespace mac {

View glass(const Shape& shape) {
    auto sheet = [](float inLight, float inDark) { return Color(RGBA{1, 1, 1, inLight}, RGBA{1, 1, 1, inDark}); };
    return shape.fill(LinearGradient{{sheet(0.62f, 0.095f), sheet(0.50f, 0.055f)}});
}

} // namespace mac
