/*
 * Draws a glass tile that reacts to selection, hover and pressing, and the glossy icon that goes
 * inside. The caller passes in the selection and the button its pressed state, while hover lives
 * in the context's state and is written by onHover. Together they decide light, border, shadow and
 * movement, and each of the three has an animation of its own.
 */
#include "GlassTile.h"

#include "ModuleFocusRing.h"

namespace norvale {

namespace {

LinearGradient fading(Color color, double from, double to) { return {{color.opacity(from), color.opacity(to)}}; }

// Selection makes the shadow darker, wider and lower; the dark scheme strengthens it in both
// cases.
View tileShadow(double cornerRadius, bool isSelected, bool isDark) {
    if (isSelected) return shadowAround(cornerRadius, Color::black.opacity(isDark ? 0.40 : 0.16), 16, 0, 10);
    return shadowAround(cornerRadius, Color::black.opacity(isDark ? 0.18 : 0.07), 6, 0, 3);
}

} // namespace

View GlassTileButtonStyle::body(const ButtonConfiguration& configuration, Context& context) const {
    bool isPressed = configuration.isPressed;
    bool isDark = context[env::colorScheme] == ColorScheme::dark;
    // With reduced motion the tile neither lifts nor shrinks, but its light, border and shadow
    // still change.
    bool moves = !context[env::reduceMotion];
    auto isHovered = context.state(false);

    RoundedRectangle shape(cornerRadius);
    // Selection outranks hover. The light then fades to 0.3 of its strength: a selected tile in
    // the light scheme goes from 0.55 to 0.165.
    double light = isSelected ? (isDark ? 0.22 : 0.55) : isHovered ? 0.10 : 0.03;
    View border =
        isSelected ? shape.strokeBorder(fading(Color::white, 0.75, 0.18), 1.5) : shape.strokeBorder(Theme::glassEdge);
    // Hovering lifts the tile by 1.5 points; pressing drops it back and scales it to 0.98, so the
    // two don't add up.
    return configuration.label.frame({.maxWidth = infinity, .maxHeight = infinity})
        .background(ZStack({
            tileShadow(cornerRadius, isSelected, isDark),
            glass(shape),
            shape.fill(fading(Color::white, light, 0.3 * light)),
        }))
        .overlay(border.hitTesting(false))
        .contentShape(shape)
        .modifier(ModuleFocusRing{shape})
        .offset(0, isHovered && !isPressed && moves ? -1.5 : 0)
        .scale(isPressed && moves ? 0.98 : 1)
        .animation(Animation::spring(0.3, 0.75), isSelected)
        .animation(Animation::easeOut(0.12), isPressed)
        .animation(Animation::easeOut(0.15), isHovered.get())
        .onHover([=](bool isInside) { isHovered.set(isInside); });
}

View ModuleIconTile::body(Context&) const {
    // Corner and glyph scale with the size: 30 points give a radius of 8.4 and a glyph of 14.4.
    RoundedRectangle shape(0.28 * size);
    LinearGradient colors{{lightened(palette.start, 0.18), palette.start, palette.end}};
    LinearGradient gloss{{Color::white.opacity(0.35), Color::white.opacity(0)}, UnitPoint::top, UnitPoint::center};
    View tile = Symbol(symbol)
                    .font(Font::system(0.48 * size, Weight::bold))
                    .foreground(Theme::deepInk)
                    .frame(size, size)
                    .background(shape.fill(colors))
                    .overlay(shape.fill(gloss).padding(1.5))
                    .overlay(shape.strokeBorder(fading(Color::white, 0.7, 0.1)))
                    .accessibilityHidden();
    return isProminent ? tile.shadow(palette.end.opacity(0.6), 10, 0, 5)
                       : tile.shadow(palette.end.opacity(0.35), 4, 0, 2);
}

} // namespace norvale
