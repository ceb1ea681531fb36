/*
 * Makes a button out of a label, an action and a role, and leaves its look to the button style in
 * the environment. The body owns the pressed state; each build gives a remembered pointer target
 * and focus target their current handlers, hands the style a configuration, and wraps the result
 * in an element that exposes both targets and the accessibility words. A press or a change of
 * focus invalidates the body, which builds the look again. The styles at the end turn the
 * configuration and the environment into a view.
 */
#include "Button.h"

#include "Context.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Shape.h"
#include "Text.h"
#include "ViewTree.h"

namespace mac {
namespace {

/// Whether a point lies in the shape that a look gives to the whole button; nothing without such a shape.
std::optional<bool> isInShape(const Element& look, Point at, Size button) {
    if (look.hasContentShape()) return look.isHit(at);
    // Only parts of exactly the button's size count, so a shape on an icon in the label doesn't
    // shrink the area that takes clicks. In a button of 64 by 22, a 16 by 16 icon is skipped along
    // with its children. The first full-size part with an answer decides.
    for (auto& part : look.children())
        if (part->frame().size() == button)
            if (auto answer = isInShape(*part, look.toChild(*part, at), button)) return answer;
    return {};
}

struct ButtonElement : Element {
    std::shared_ptr<PointerTarget> pointer;
    std::shared_ptr<FocusTarget> focus;
    Accessibility words;

    explicit ButtonElement(std::unique_ptr<Element> inner) : Element(std::move(inner)) {}
    bool isHit(Point p) const override {
        // The bounds are a limit even for a larger shape; without a shape, all of them take the
        // click.
        return bounds().contains(p) && isInShape(*this, p, frame().size()).value_or(true);
    }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return pointer; }
    std::shared_ptr<FocusTarget> focusTarget() const override { return focus; }
    const Accessibility* accessibility() const override { return &words; }
};

struct ButtonBody {
    View label;
    std::function<void()> action;
    ButtonRole role;

    View body(Context& context) const;
};

View ButtonBody::body(Context& context) const {
    auto isPressed = context.state(false);
    return describe([=, *this](Context& inner) -> std::unique_ptr<Element> {
        bool isEnabled = inner[env::isEnabled];
        // The same targets come back after the rebuild that a press itself causes; only their
        // settings and handlers are replaced.
        auto pointer = inner.remember<PointerTarget>();
        auto focus = inner.remember<FocusTarget>();
        auto run = [action = action] {
            if (action) action();
        };
        pointer->isEnabled = isEnabled;
        pointer->clickSeries = inner[env::clickSeries];
        pointer->press = [isPressed](const PointerEvent&) { isPressed.set(true); };
        pointer->cancel = [isPressed] { isPressed.set(false); };
        // The pressed state ends before the action runs. A release outside the button ends the
        // press without running it.
        pointer->release = [isPressed, run](const PointerEvent&, bool isInside) {
            isPressed.set(false);
            if (isInside) run();
        };
        focus->isEnabled = focus->takesFocus = isEnabled;
        focus->activate = run;
        focus->keepsReturn = role == ButtonRole::cancel;
        // Whether the focus shows is read once per build, just below, so a change of focus has to
        // cause another build.
        focus->changed = inner.invalidation();
        bool isFocused = isEnabled && inner.tree().showsFocus(*focus);

        // A control's own look is not for the controls in its label.
        ButtonConfiguration configuration{label, isPressed.get() && isEnabled, role};
        Context styled = inner.with(env::isFocused, isFocused);
        auto content = styled.build(inner[env::buttonStyle].body(configuration, styled));
        // A style that shows nothing leaves no element, and so nothing to click or focus.
        if (!content) return nullptr;
        auto element = std::make_unique<ButtonElement>(std::move(content));
        element->pointer = pointer;
        element->focus = focus;
        element->words = {.role = Role::button, .isEnabled = isEnabled, .isWhole = true, .press = run};
        return element;
    });
}

} // namespace

Button::Button(View label, std::function<void()> action, ButtonRole role) :
    View(ButtonBody{std::move(label), std::move(action), role}) {}
Button::Button(const std::string& title, std::function<void()> action, ButtonRole role) :
    Button(View(Text(title)), std::move(action), role) {}

View PlainButtonStyle::body(const ButtonConfiguration& configuration, Context& context) const {
    // Disabled wins over pressed: 0.4 in either case, otherwise 0.7 while pressed and 1 at rest.
    return configuration.label.opacity(!context[env::isEnabled] ? 0.4 : configuration.isPressed ? 0.7 : 1);
}

View BorderedButtonStyle::body(const ButtonConfiguration& configuration, Context& context) const {
    constexpr Color face{RGBA{1, 1, 1, 1}, RGBA{1, 1, 1, 0.22f}}, edge{RGBA{0, 0, 0, 0.12f}, RGBA{1, 1, 1, 0.06f}};
    // Prominence is tested first, so a prominent destructive button has white text on the tint,
    // not red text.
    Color text = isProminent                                     ? Color::white
                 : configuration.role == ButtonRole::destructive ? Color::red
                                                                 : Color::primary;
    View surface = RoundedRectangle(6)
                       .fill(isProminent ? context[env::tint] : face)
                       .overlay(RoundedRectangle(6).strokeBorder(edge, isProminent ? 0 : 1))
                       .shadow(Color::black.opacity(0.12), 0.8, 0, 0.6);
    // The height is fixed at 22. The focus ring's outline is inset by -3, which makes it 28 high,
    // so it lies around the button and not over its edge.
    return configuration.label.font(Font::body)
        .lineLimit(1)
        .foreground(text)
        .padding({.horizontal = 12})
        .frame({.height = 22})
        .background(surface)
        .overlay(when(context[env::isFocused],
                      [&] { return RoundedRectangle(6).inset(-3).strokeBorder(context[env::tint].opacity(0.6), 3); }))
        .brightness(configuration.isPressed ? -0.08 : 0)
        .opacity(context[env::isEnabled] ? 1 : 0.45);
}

} // namespace mac
