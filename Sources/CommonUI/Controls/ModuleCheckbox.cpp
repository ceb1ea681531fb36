/*
 * Draws a box for one of three states, as a button that runs the caller's action. Nothing here
 * changes the state, so a click shows once the owner passes in a new one. box() picks the look and
 * spoken() the word for accessibility.
 */
#include "ModuleCheckbox.h"

#include "BareButtonStyle.h"
#include "ModuleFocusRing.h"

namespace norvale {

namespace {

View box(ModuleCheckbox::Mark state, const ModulePalette& palette) {
    RoundedRectangle square(4);
    // An unchecked box has a border but no fill; the content shape in body() lets its hollow
    // middle take clicks too.
    if (state == ModuleCheckbox::Mark::off) return square.strokeBorder(Theme::neutral, 1.5);
    return square.fill(palette.gradient())
        .overlay(Symbol(state == ModuleCheckbox::Mark::on ? "checkmark" : "minus")
                     .font(Font::system(10, Weight::heavy))
                     .foreground(Theme::deepInk));
}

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
    View mark = box(state, context[modulePalette])
                    .frame(16, 16)
                    .contentShape(Rectangle())
                    .modifier(ModuleFocusRing{RoundedRectangle(4)});
    // BareButtonStyle doesn't dim a disabled button, so the opacity here does.
    return View(Button(mark, action))
        .buttonStyle(BareButtonStyle{})
        .opacity(context[env::isEnabled] ? 1 : 0.45)
        .accessibility({.role = Role::checkBox,
                        .value = spoken(state),
                        .isChecked = state == Mark::on,
                        .isMixed = state == Mark::mixed});
}

} // namespace norvale
