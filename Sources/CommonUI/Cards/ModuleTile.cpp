/*
 * Draws a symbol on a rounded gradient square in one of three sizes. measures() gives the side,
 * corner radius and symbol share, and body() scales the glyph from them. The tile is hidden from
 * accessibility.
 */
#include "ModuleTile.h"

namespace norvale {

namespace {

struct Measures {
    double side, cornerRadius, symbolShare;
};

Measures measures(ModuleTile::Size size) {
    switch (size) {
    case ModuleTile::Size::small: return {22, 6, 0.64};
    case ModuleTile::Size::medium: return {32, 12, 0.58};
    // Large leaves the switch for the return below, which gives the function a value on every
    // path.
    case ModuleTile::Size::large: break;
    }
    return {64, 20, 0.58};
}

} // namespace

View ModuleTile::body(Context& context) const {
    ModulePalette colors = palette.value_or(context[modulePalette]);
    auto [side, cornerRadius, symbolShare] = measures(size);
    RoundedRectangle shape(cornerRadius);
    LinearGradient edge{{Color::white.opacity(0.4), Color::clear, Theme::deepInk.opacity(0.14)}};
    // The glyph follows the tile's side: medium gives 32 × 0.58 × 0.92, about 17 points.
    return Symbol(symbol)
        .font(Font::system(side * symbolShare * 0.92, Weight::semibold))
        .foreground(Theme::deepInk)
        .frame(side, side)
        .background(shape.fill(colors.gradient()))
        .overlay(shape.strokeBorder(edge))
        .shadow(size == Size::large ? colors.end.opacity(0.45) : Color::clear, 18, 0, 14)
        .accessibilityHidden();
}

} // namespace norvale
