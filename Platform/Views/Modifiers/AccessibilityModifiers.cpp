/*
 * Gives a view the words that assistive technology reads. Each modifier wraps the built content in
 * an element that adds nothing but its own answer to `accessibility()`; layout, painting and hit
 * testing stay as they were. A modifier fills in just the fields it is about, so several in a row
 * make nested elements, each with its share of the words.
 */
#include "Describe.h"

namespace mac {
namespace {

// The pointer it hands out leads into the element itself, so it must not be kept longer than the
// element.
struct Speaking : Element {
    Accessibility words;
    Speaking(std::unique_ptr<Element> inner, Accessibility given) :
        Element(std::move(inner)), words(std::move(given)) {}
    const Accessibility* accessibility() const override { return &words; }
};

View saying(const View& content, Accessibility words) {
    // The description can be built many times, so the words are copied into each new element and
    // the captured ones stay whole.
    return describe([content, words = std::move(words)](Context& context) {
        return wrap<Speaking>(context.build(content), words);
    });
}

} // namespace

View View::accessibility(Accessibility words) const { return saying(*this, std::move(words)); }
View View::accessibilityLabel(std::string label) const { return saying(*this, {.label = std::move(label)}); }
View View::accessibilityValue(std::string value) const { return saying(*this, {.value = std::move(value)}); }
View View::accessibilityHint(std::string hint) const { return saying(*this, {.hint = std::move(hint)}); }
View View::accessibilityIdentifier(std::string identifier) const {
    return saying(*this, {.identifier = std::move(identifier)});
}
View View::accessibilityRole(Role role) const { return saying(*this, {.role = role}); }
View View::accessibilitySelected(bool isSelected) const { return saying(*this, {.isSelected = isSelected}); }
View View::accessibilityAction(std::string name, std::function<void()> action) const {
    return saying(*this, {.actions = {{std::move(name), std::move(action)}}});
}
View View::accessibilityHidden(bool isHidden) const {
    // With false it answers null, as if no words had been given, instead of words that say "not
    // hidden". The element is there either way, so switching the flag doesn't change the nesting.
    struct Silent : Element {
        Accessibility words{.isHidden = true};
        bool isSilent;
        Silent(std::unique_ptr<Element> inner, bool given) : Element(std::move(inner)), isSilent(given) {}
        const Accessibility* accessibility() const override { return isSilent ? &words : nullptr; }
    };
    return describe(
        [content = *this, isHidden](Context& context) { return wrap<Silent>(context.build(content), isHidden); });
}
View View::accessibilityElement(Role role) const { return saying(*this, {.role = role, .isWhole = true}); }

} // namespace mac
