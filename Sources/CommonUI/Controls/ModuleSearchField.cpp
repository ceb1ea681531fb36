/*
 * Draws a capsule with a lens, a text field and a button that empties it. The text belongs to the
 * caller's binding, while the focus is a state shared by the field, the clear button and the tap
 * on the capsule. That state also decides the highlight, together with the window being active.
 */
#include "ModuleSearchField.h"

#include <Text/Localized.h>

#include "BareButtonStyle.h"
#include "ModuleFocusRing.h"
#include "ModulePaletteStyle.h"
#include "ThemeFont.h"

namespace norvale {

View ModuleSearchField::body(Context& context) const {
    const ModulePalette& palette = context[modulePalette];
    auto isFocused = context.state(false);
    // A field can keep its focus while its window is in the background; the highlight goes away
    // then.
    const bool isInUse = isFocused && context[env::isWindowActive];
    View lens = Symbol("magnifyingglass")
                    .font(Font::system(12, Weight::semibold))
                    .foreground(isInUse ? palette.text : Theme::textSecondary)
                    .accessibilityHidden();
    // The field gets the focus state itself, not just its value, so setting it elsewhere moves the
    // keyboard here.
    View field = View(TextField(prompt, text, {.isFocused = isFocused, .clearsOnEscape = true}))
                     .font(ThemeFont::body)
                     .foreground(Theme::textPrimary);
    // Depends on the bound text, not on typing, so text the caller sets brings up the button as
    // well.
    View clear = when(!text.get().empty(), [&] {
        View cross = Symbol("xmark.circle.fill").foreground(Theme::textSecondary).modifier(ModuleFocusRing{Circle()});
        // The button goes with the text; the keyboard stays here.
        const auto empty = [text = text, isFocused] {
            text.set("");
            isFocused.set(true);
        };
        return View(Button(cross, empty))
            .buttonStyle(BareButtonStyle{})
            .help(localized("Clear"))
            .accessibilityLabel(localized("Clear Search"));
    });
    View border = isInUse ? Capsule().strokeBorder(palette.start, 1.5) : Capsule().strokeBorder(Theme::glassEdge);
    // The tap covers the lens and the padding too, which lie outside the text field.
    return HStack{{.spacing = 6}, lens, field, clear}
        .padding({.horizontal = 10})
        .frame({.height = 28, .minWidth = 140, .idealWidth = 220, .maxWidth = 220})
        .background(glass(Capsule()))
        .overlay(border.hitTesting(false))
        .contentShape(Capsule())
        .onTap([=] { isFocused.set(true); })
        .animation(Animation::easeOut(0.15), isInUse);
}

} // namespace norvale
