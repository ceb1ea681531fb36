#include "Glass.h"

namespace mac {

View glass(const Shape& shape) {
    // Dark glass darkens what lies behind it, so that light text stays legible on vivid backdrops, too.
    auto sheet = [](float inLight, float inDark) {
        return Color(RGBA{1, 1, 1, inLight}, RGBA{0.08f, 0.09f, 0.11f, inDark});
    };
    return shape.fill(LinearGradient{{sheet(0.62f, 0.45f), sheet(0.50f, 0.55f)}});
}

} // namespace mac
