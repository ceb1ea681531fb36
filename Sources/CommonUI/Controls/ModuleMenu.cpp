/*
 * Draws a menu's button as a pill with a title, a down arrow and, if given, a symbol in front.
 * ModuleMenu hands this label and the items to Menu. The label draws its own hover, focus and
 * disabled looks, since BareButtonStyle does no more than darken it while pressed.
 */
#include "ModuleMenu.h"

#include "BareButtonStyle.h"
#include "ModuleFocusRing.h"
#include "PillButtons.h"

namespace norvale {

namespace {

// A view of its own, so that its body gets a context to keep the hover state in.
struct ModuleMenuLabel {
    std::string title, symbol;

    View body(Context& context) const {
        auto isHovered = context.state(false);
        // A disabled pill dims and doesn't brighten under the pointer, though hover is still
        // tracked.
        bool isEnabled = context[env::isEnabled];
        View arrow = Symbol("chevron.down").font(Font::system(9, Weight::bold)).foreground(Theme::textSecondary);
        return HStack{
            {.spacing = 6},
            symbol.empty() ? View() : Symbol(symbol).accessibilityHidden(),
            Text(title).lineLimit(1),
            arrow.accessibilityHidden(),
        }
            .font(Font::system(13, Weight::semibold))
            .foreground(Theme::textPrimary)
            .padding({.horizontal = 14})
            .frame({.height = 28})
            .background(SecondaryPillSurface{})
            .contentShape(Capsule())
            .modifier(ModuleFocusRing{Capsule()})
            .brightness(isHovered && isEnabled ? 0.08 : 0)
            .opacity(isEnabled ? 1 : 0.45)
            .onHover([=](bool isInside) { isHovered.set(isInside); });
    }
};

} // namespace

View ModuleMenu::body(Context&) const {
    return View(Menu(ModuleMenuLabel{title, symbol}, content)).buttonStyle(BareButtonStyle{}).fixedSize();
}

} // namespace norvale
