/*
 * Lets views answer the pointer, keys and focus. The modifiers wrap the built content in elements
 * that override single questions asked of an element, such as what its target is or whether a
 * point hits it. Pointer and focus targets come from context.remember, so one object lasts from
 * build to build while its functions are filled in anew. What the environment says about being
 * enabled is read at each build and written into the target, or decides whether there is a wrapper
 * at all.
 */
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Shape.h"
#include "ViewTree.h"

namespace mac {
namespace {

struct Interactive : Element {
    // Shared with the view's memory, so an element from a later build carries the same target as
    // the one it replaces.
    std::shared_ptr<PointerTarget> target;
    Interactive(std::unique_ptr<Element> inner, std::shared_ptr<PointerTarget> given) :
        Element(std::move(inner)), target(std::move(given)) {}
    std::shared_ptr<PointerTarget> pointerTarget() const override { return target; }
};

/// A view that answers the pointer; `set` gives the target its functions at each build.
template <class Set>
View interactive(const View& content, Set set) {
    return describe([content, set](Context& context) {
        auto target = context.remember<PointerTarget>();
        set(*target);
        // Written after `set`, so the environment has the last word on whether the target is
        // enabled.
        target->isEnabled = context[env::isEnabled];
        return wrap<Interactive>(context.build(content), target);
    });
}

struct HitTested : Element {
    bool isOn;
    HitTested(std::unique_ptr<Element> inner, bool given) : Element(std::move(inner)), isOn(given) {}
    // One answer for every point: true with hit testing on, false with it off.
    bool letsThrough(Point) const override { return isOn; }
};

struct Shaped : Element {
    Shape shape;
    Shaped(std::unique_ptr<Element> inner, Shape given) : Element(std::move(inner)), shape(std::move(given)) {}
    // The bounds are tested first, so the path is made only for points inside them, and any part
    // of the shape that reaches beyond the bounds can't be hit.
    bool isHit(Point p) const override { return bounds().contains(p) && shape.path(bounds()).contains(p); }
    bool hasContentShape() const override { return true; }
};

struct Focusing : Element {
    std::shared_ptr<FocusTarget> target;
    Focusing(std::unique_ptr<Element> inner, std::shared_ptr<FocusTarget> given) :
        Element(std::move(inner)), target(std::move(given)) {}
    std::shared_ptr<FocusTarget> focusTarget() const override { return target; }
};

struct Shortcut : Element {
    KeyChord keys;
    std::function<void()> action;
    Shortcut(std::unique_ptr<Element> inner, KeyChord chord, std::function<void()> run) :
        Element(std::move(inner)), keys(chord), action(std::move(run)) {}
    bool shortcut(const KeyEvent& event) const override {
        // The whole chord has to match; false tells the caller that the event wasn't used here.
        if (event.chord != keys) return false;
        // A copy, because the action may lead to a rebuilding that destroys this element, and the
        // function has to outlive its own call.
        auto run = action;
        run();
        return true;
    }
};

} // namespace

View View::hitTesting(bool isOn) const {
    // Around it in any case: a view that changes its place in the tree loses its state.
    return describe(
        [content = *this, isOn](Context& context) { return wrap<HitTested>(context.build(content), isOn); });
}

View View::contentShape(const Shape& shape) const {
    return describe([content = *this, shape](Context& context) { return wrap<Shaped>(context.build(content), shape); });
}

View View::onTap(std::function<void()> action, int clicks) const {
    // Drops the event, so that both kinds of tap share the press and release rules of onTapAt.
    return onTapAt([action = std::move(action)](const PointerEvent&) { action(); }, clicks);
}

View View::onTapAt(std::function<void(const PointerEvent&)> action, int clicks) const {
    return interactive(*this, [action = std::move(action), clicks](PointerTarget& target) {
        target.clicks = clicks;
        // Does nothing itself, but gives the target a press function that isn't empty; the action
        // waits for the release.
        target.press = [](const PointerEvent&) {};
        target.release = [action](const PointerEvent& event, bool isInside) {
            // Letting go outside the view calls the tap off.
            if (isInside) action(event);
        };
    });
}

View View::onHover(std::function<void(bool)> action) const {
    return interactive(*this, [action = std::move(action)](PointerTarget& target) { target.hover = action; });
}

View View::onPointerMove(std::function<void(std::optional<Point>)> action) const {
    return interactive(*this, [action = std::move(action)](PointerTarget& target) { target.move = action; });
}

View View::onDrag(DragGesture gesture) const {
    // Like the hover, move and cursor modifiers, this fills one field of the target and leaves the
    // others as they are.
    return interactive(*this, [gesture = std::move(gesture)](PointerTarget& target) { target.drag = gesture; });
}

View View::help(std::string text) const {
    return describe([content = *this, text = std::move(text)](Context& context) {
        // Without `interactive`, so the target's isEnabled isn't taken from the environment here.
        // The same text also goes to the content as its accessibility hint.
        auto target = context.remember<PointerTarget>();
        target->help = text;
        return wrap<Interactive>(context.build(content.accessibilityHint(text)), target);
    });
}

View View::windowDraggable() const {
    // The rectangle makes the whole area count as hit, also where the content draws nothing.
    return describe([content = contentShape(Rectangle())](Context& context) {
        auto target = context.remember<PointerTarget>();
        // Pressed only where nothing inside wants it.
        target->press = [tree = context.tree().weak_from_this()](const PointerEvent&) {
            // The window moves only if it has a function for that and the tree expects no drag.
            if (auto alive = tree.lock(); alive && alive->window.move && !alive->isDragExpected()) alive->window.move();
        };
        return wrap<Interactive>(context.build(content), target);
    });
}

View View::cursor(Cursor cursor) const {
    return interactive(*this, [cursor](PointerTarget& target) { target.cursor = cursor; });
}

View View::onKey(std::function<bool(const KeyEvent&)> action) const {
    return describe([content = *this, action = std::move(action)](Context& context) {
        auto target = context.remember<FocusTarget>();
        // This target is there for its key function and doesn't ask for the focus itself.
        target->takesFocus = false;
        target->key = action;
        return wrap<Focusing>(context.build(content), target);
    });
}

View View::keyboardShortcut(KeyChord keys, std::function<void()> action) const {
    return describe([content = *this, keys, action = std::move(action)](Context& context) -> std::unique_ptr<Element> {
        auto inner = context.build(content);
        // When disabled, the content is returned without a Shortcut around it, so no element is
        // left here to match the chord.
        if (!context[env::isEnabled]) return inner;
        return wrap<Shortcut>(std::move(inner), keys, action);
    });
}

View View::focusable(bool isFocusable) const {
    return describe([content = *this, isFocusable](Context& context) {
        auto target = context.remember<FocusTarget>();
        target->isEnabled = context[env::isEnabled];
        // Set after isEnabled, which it reads. A focusable view that is disabled gets takesFocus
        // false but letsTabIn true, since the latter follows the argument alone.
        target->takesFocus = isFocusable && target->isEnabled;
        target->letsTabIn = isFocusable;
        target->changed = context.invalidation();
        // Worked out before the content is built, because the content finds the answer in its
        // environment. A disabled view never counts as focused.
        bool isFocused = target->isEnabled && context.tree().showsFocus(*target);
        return wrap<Focusing>(context.with(env::isFocused, isFocused).build(content), target);
    });
}

} // namespace mac
