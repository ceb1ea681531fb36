/*
 * Draws capsule buttons in three styles of decreasing weight. Each style lets `pillLabel` set the
 * font, padding and height, then adds its own colour and background, and applies `PillBehaviour`
 * last, so that the hover, press and disabled effects cover the background along with the text.
 * The palette and the enabled state come from the context in which the button is drawn.
 */
#include "PillButtons.h"

#include "ModuleFocusRing.h"

namespace norvale {

namespace {

struct PillMeasures {
    double height, fontSize, padding;
};

PillMeasures measures(PillSize size) {
    return size == PillSize::large ? PillMeasures{36, 14, 20} : PillMeasures{28, 13, 16};
}

/// The label in its place; each style gives it a colour and a background.
View pillLabel(const ButtonConfiguration& configuration, PillSize size, double padding) {
    PillMeasures pill = measures(size);
    return configuration.label.font(Font::system(pill.fontSize, Weight::semibold))
        .lineLimit(1)
        .padding({.horizontal = padding})
        .frame({.height = pill.height});
}

/// What all pills do under the pointer, the finger and the keyboard.
struct PillBehaviour {
    bool isPressed;

    View body(View content, Context& context) const {
        // The context keeps the hover flag between redraws; the struct itself only knows about the
        // press.
        auto isHovered = context.state(false);
        bool isEnabled = context[env::isEnabled];
        // With reduced motion a press leaves the scale at 1 instead of 0.97.
        bool shrinks = isPressed && !context[env::reduceMotion];
        return content.contentShape(Capsule())
            .modifier(ModuleFocusRing{Capsule()})
            .brightness(isHovered && isEnabled ? 0.08 : 0)
            .opacity(isEnabled ? 1 : 0.45)
            .scale(shrinks ? 0.97 : 1)
            .animation(Animation::easeOut(0.12), isPressed)
            .onHover([=](bool isInside) { isHovered.set(isInside); });
    }
};

} // namespace

View VividButtonStyle::body(const ButtonConfiguration& configuration, Context& context) const {
    ModulePalette colors = palette.value_or(context[modulePalette]);
    // A disabled button loses its glow: the shadow stays in the chain but gets a clear colour.
    Color glow = context[env::isEnabled] ? colors.end.opacity(0.5) : Color::clear;
    return pillLabel(configuration, size, measures(size).padding)
        .foreground(Theme::deepInk)
        .background(Capsule().fill(colors.gradient()).shadow(glow, 12, 0, 8))
        .modifier(PillBehaviour{configuration.isPressed});
}

View vividDefaultButton(const std::string& title, std::function<void()> action, PillSize size) {
    // The action is passed twice, for the click and for Return. The returned view can take further
    // shortcuts: `ModuleDialogBody` and `TrashHistoryView` add Escape to it.
    return Button(title, action).buttonStyle(VividButtonStyle{size}).keyboardShortcut(Key::returnKey, action);
}

View PillButtonStyle::body(const ButtonConfiguration& configuration, Context&) const {
    return pillLabel(configuration, size, measures(size).padding)
        .foreground(Theme::textPrimary)
        .background(SecondaryPillSurface{})
        .modifier(PillBehaviour{configuration.isPressed});
}

View PlainActionButtonStyle::body(const ButtonConfiguration& configuration, Context& context) const {
    // There is no background to fill, so 8 points of padding replace the 16 of a regular pill; the
    // height stays 28.
    return pillLabel(configuration, PillSize::regular, 8)
        .foreground(context[modulePalette].text)
        .modifier(PillBehaviour{configuration.isPressed});
}

View SecondaryPillSurface::body(Context&) const {
    return glass(Capsule()).overlay(Capsule().strokeBorder(Theme::neutral.opacity(0.6)));
}

} // namespace norvale
