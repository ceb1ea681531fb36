/*
 * Draws the large scan button and the glossy disc that it shares with smaller orbs. The disc's
 * colours come from the palette in the context, so the same code fits each section. The button
 * passes its enabled state on as the glow, and fades as a whole when disabled.
 */
#include "ScanOrb.h"

#include "ModuleFocusRing.h"
#include "ThemeFont.h"

namespace norvale {

View ScanOrbButtonStyle::body(const ButtonConfiguration& configuration, Context& context) const {
    constexpr double diameter = 148;
    bool isEnabled = context[env::isEnabled];
    // With reduced motion a press doesn't change the size.
    bool shrinks = configuration.isPressed && !context[env::reduceMotion];
    return configuration.label.font(ThemeFont::orbTitle)
        .foreground(Theme::deepInk)
        .frame(diameter, diameter)
        .background(OrbSurface{diameter, isEnabled})
        .overlay(Circle().inset(-12).strokeBorder(context[modulePalette].start.opacity(0.4), 2))
        .contentShape(Circle())
        .modifier(ModuleFocusRing{Circle()})
        .opacity(isEnabled ? 1 : 0.4)
        .scale(shrinks ? 0.96 : 1)
        .animation(Animation::easeOut(0.12), configuration.isPressed);
}

View OrbSurface::body(Context& context) const {
    const ModulePalette& palette = context[modulePalette];
    // The shine and the shadow are measured for a disc of 148 and scaled from there. At 60 the
    // unit is about 0.41, so the shadow's radius of 30 becomes about 12.
    double unit = diameter / 148;
    LinearGradient colors{{palette.start, palette.end}, {0.33, 0.03}, {0.67, 0.97}};
    RadialGradient shine{{Color::white.opacity(0.5), Color::white.opacity(0)}, {0.32, 0.24}, 0, 69 * unit};
    LinearGradient shade{{Theme::deepInk.opacity(0), Theme::deepInk.opacity(0.16)}, UnitPoint::center};
    return Circle()
        .fill(colors)
        .overlay(Circle().fill(shine))
        .overlay(Circle().fill(shade))
        .shadow(glows ? palette.end.opacity(0.6) : Color::clear, 30 * unit, 0, 18 * unit);
}

} // namespace norvale
