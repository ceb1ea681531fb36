/*
 * Works out derived colours: mixtures, evenly spaced gradient stops and more transparent paints,
 * with the light and the dark value treated side by side.
 */
#include "Color.h"

namespace mac {

static RGBA mix(const RGBA& a, const RGBA& b, float t) {
    return {a.red + (b.red - a.red) * t, a.green + (b.green - a.green) * t, a.blue + (b.blue - a.blue) * t,
            a.alpha + (b.alpha - a.alpha) * t};
}

Color Color::blended(double fraction, const Color& with) const {
    return {mix(light, with.light, float(fraction)), mix(dark, with.dark, float(fraction))};
}

Gradient::Gradient(std::initializer_list<Color> colors) {
    // Three colours land at 0, 0.5 and 1. The lower limit of 1 puts a single colour at 0 instead
    // of dividing by zero.
    double last = std::max<double>(1, double(colors.size()) - 1);
    for (auto& color : colors)
        stops.push_back({color, double(stops.size()) / last});
}

Paint Paint::opacity(double factor) const {
    Paint result = *this;
    if (auto* color = std::get_if<Color>(&result.value_)) {
        *color = color->opacity(factor);
        return result;
    }
    // The visitor must compile for a plain colour, too, hence the test for a gradient member.
    auto fade = [&](auto& gradient) {
        if constexpr (requires { gradient.gradient; })
            for (auto& stop : gradient.gradient.stops)
                stop.color = stop.color.opacity(factor);
    };
    std::visit(fade, result.value_);
    return result;
}

} // namespace mac
