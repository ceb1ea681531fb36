/*
 * Draws a box with three states as a button. It keeps no state: a click only runs `action`, and
 * the box changes when its owner passes another mark.
 */
#include "ModuleCheckbox.h"

namespace norvale {

namespace {

// Off is a mere outline. On and mixed share the gradient and differ in the symbol.
View box(ModuleCheckbox::Mark state, const ModulePalette& palette) {
    RoundedRectangle square(4);
    if (state == ModuleCheckbox::Mark::off) return square.strokeBorder(Theme::neutral, 1.5);
    return square.fill(palette.gradient())
        .overlay(Symbol(state == ModuleCheckbox::Mark::on ? "checkmark" : "minus")
                     .font(Font::system(10, Weight::heavy))
                     .foreground(Theme::deepInk));
}

/// The box alone: it has its own look when disabled.
struct BoxStyle {
    View body(const ButtonConfiguration& configuration, Context&) const {
        return configuration.label.brightness(configuration.isPressed ? -0.08 : 0);
    }
};

const char* spoken(ModuleCheckbox::Mark state) {
    switch (state) {
    case ModuleCheckbox::Mark::on: return "checked";
    case ModuleCheckbox::Mark::mixed: return "mixed";
    case ModuleCheckbox::Mark::off: break;
    }
    return "unchecked";
}

} // namespace

View ModuleCheckbox::body(Context& context) const {
    // The content shape makes the whole 16 by 16 square clickable, including the hollow middle of
    // an empty box. `BoxStyle` replaces a button style from the surroundings, such as the pills
    // that `ModuleSheetStyle` sets.
    return View(Button(box(state, context[modulePalette]).frame(16, 16).contentShape(Rectangle()), action))
        .buttonStyle(BoxStyle{})
        .opacity(context[env::isEnabled] ? 1 : 0.45)
        .accessibilityRole(Role::checkBox)
        .accessibilityValue(spoken(state));
}

} // namespace norvale
