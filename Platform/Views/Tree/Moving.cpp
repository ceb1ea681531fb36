/*
 * Blends paints for values on their way: each pair of colours is mixed separately for light and
 * dark, and gradients stop by stop. A plain colour beside a linear gradient is first turned into
 * that gradient with every stop in its colour, so both sides match. Pairs that still differ in
 * kind or number of stops switch over at the middle.
 */
#include "Moving.h"

namespace mac {

static Color mix(const Color& a, const Color& b, double t) {
    // Towards clear a colour keeps its hue.
    auto part = [&](const RGBA& from, const RGBA& to) {
        RGBA x = from, y = to;
        // From clear to red, the start becomes red with alpha 0, so both ends share their hue.
        if (x.alpha == 0) x = {y.red, y.green, y.blue, 0};
        if (y.alpha == 0) y = {x.red, x.green, x.blue, 0};
        return Color(x).blended(t, Color(y)).light;
    };
    return {part(a.light, b.light), part(a.dark, b.dark)};
}

/// A plain colour as a gradient of the same form as another.
static Paint alike(const Paint& paint, const Paint& model) {
    auto* color = std::get_if<Color>(&paint.value());
    auto* linear = std::get_if<LinearGradient>(&model.value());
    if (!color || !linear) return paint;
    LinearGradient result = *linear;
    for (auto& stop : result.gradient.stops)
        stop.color = *color;
    return result;
}

Paint mix(const Paint& a, const Paint& b, double t) {
    Paint from = alike(a, b), to = alike(b, a);
    auto mixed = [&]<class G>(const G& start, const G& end) -> Paint {
        if constexpr (std::is_same_v<G, Color>) {
            return mix(start, end, t);
        } else {
            if (start.gradient.stops.size() != end.gradient.stops.size()) return t < 0.5 ? start : end;
            // Everything but the colours is the end's from the outset.
            G result = end;
            for (std::size_t i = 0; i < result.gradient.stops.size(); ++i)
                result.gradient.stops[i].color = mix(start.gradient.stops[i].color, end.gradient.stops[i].color, t);
            return result;
        }
    };
    return std::visit(
        [&]<class A, class B>(const A& x, const B& y) -> Paint {
            if constexpr (std::is_same_v<A, B>)
                return mixed(x, y);
            else
                return t < 0.5 ? from : to;
        },
        from.value(), to.value());
}

} // namespace mac
