/*
 * Builds switches and check boxes from a label, a binding and a mixed mark. The toggle itself has
 * no look: its body asks the environment for the style and passes its configuration on. Both
 * styles draw from the binding's current value and end in the same button, which flips the binding
 * and describes the state to accessibility.
 */
#include "Toggle.h"

#include "Context.h"
#include "EnvironmentKeys.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"

namespace mac {

Toggle::Toggle(View label, Binding<bool> isOn, bool isMixed) {
    struct Body {
        ToggleConfiguration configuration;
        // Looked up when the body is built, not when the toggle is made, so a style set further
        // out in the tree still applies.
        View body(Context& context) const { return context[env::toggleStyle].body(configuration, context); }
    };
    description_ = View(Body{{std::move(label), std::move(isOn), isMixed}}).shared();
}
Toggle::Toggle(const std::string& title, Binding<bool> isOn, bool isMixed) :
    Toggle(View(Text(title)), std::move(isOn), isMixed) {}

static View pressable(View content, const ToggleConfiguration& configuration) {
    // Reads the value at the time of the press, so a change since the last build isn't undone.
    auto flip = [isOn = configuration.isOn] { isOn.set(!isOn.get()); };
    return Button(std::move(content), flip)
        .buttonStyle(PlainButtonStyle{})
        .accessibility(
            {.role = Role::checkBox, .isChecked = configuration.isOn.get(), .isMixed = configuration.isMixed});
}

View CheckboxToggleStyle::body(const ToggleConfiguration& configuration, Context& context) const {
    // Mixed counts as marked whatever the binding says, and further down the minus takes
    // precedence over the check mark.
    bool isMarked = configuration.isOn.get() || configuration.isMixed;
    constexpr Color edge{RGBA{0, 0, 0, 0.25f}, RGBA{1, 1, 1, 0.3f}}, face{RGBA{1, 1, 1, 1}, RGBA{1, 1, 1, 0.12f}};
    View box = RoundedRectangle(3.5).fill(isMarked ? context[env::tint] : face);
    if (!isMarked) box = box.overlay(RoundedRectangle(3.5).strokeBorder(edge, 1));
    View mark = when(isMarked, [&] {
        return Symbol(configuration.isMixed ? "minus" : "checkmark")
            .font(Font::system(9, Weight::heavy))
            .foreground(Color::white);
    });
    View label = context[env::showsLabels] ? configuration.label : View();
    return pressable(HStack({.spacing = 6}, {box.frame(14, 14).overlay(mark), label}), configuration);
}

View SwitchToggleStyle::body(const ToggleConfiguration& configuration, Context& context) const {
    bool isOn = configuration.isOn.get();
    constexpr Color off{RGBA{0, 0, 0, 0.12f}, RGBA{1, 1, 1, 0.2f}};
    // Moved by 8 from the middle, the knob's centre is at 19 + 8 = 27 of 38 and its edge at 36.
    // That leaves 2 at the side, as above and below with 18 in 22.
    View knob = Circle()
                    .fill(Color::white)
                    .frame(18, 18)
                    .shadow(Color::black.opacity(0.25), 1.5, 0, 0.5)
                    .offset(isOn ? 8 : -8, 0);
    View track = Capsule()
                     .fill(isOn ? context[env::tint] : off)
                     .frame(38, 22)
                     .overlay(knob)
                     .animation(Animation::easeOut(0.15), isOn);
    View label = context[env::showsLabels] ? configuration.label : View();
    return pressable(HStack({.spacing = 8}, {label, track}), configuration);
}

} // namespace mac
