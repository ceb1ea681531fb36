/*
 * Wraps content in an element that Tab passes by but that can be given the focus by calling
 * `take`.
 */
#include "KeyboardArea.h"

#include "Describe.h"
#include "ViewTree.h"

namespace mac {
namespace {

struct KeyboardElement : Element {
    std::shared_ptr<FocusTarget> target;
    KeyboardElement(std::unique_ptr<Element> inner, std::shared_ptr<FocusTarget> given) :
        Element(std::move(inner)), target(std::move(given)) {}
    std::shared_ptr<FocusTarget> focusTarget() const override { return target; }
};

} // namespace

KeyboardArea::KeyboardArea(std::function<View(std::function<void()> take)> content) :
    View(describe([content = std::move(content)](Context& context) {
        auto target = context.remember<FocusTarget>();
        // The controls inside are reached one by one.
        target->takesFocus = false;
        // Content may keep `take` in elements that the tree owns, so a strong pointer to the tree
        // here would keep both alive in a circle.
        auto take = [target, tree = context.tree().weak_from_this()] {
            if (auto alive = tree.lock()) alive->focus(target);
        };
        return wrap<KeyboardElement>(context.build(content(take)), target);
    })) {}

} // namespace mac
