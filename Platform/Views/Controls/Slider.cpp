/*
 * Turns pointer places, arrow keys and accessibility requests into a number in a range, and draws
 * the knob where that number lies. The state is remembered between builds, while each build makes
 * a new element that shares it. All input ends in one setter, which rounds, limits and writes to
 * the binding. Layout has to store the width before a pointer place can be turned into a value, as
 * the pointer handlers know nothing else of the element.
 */
#include "Slider.h"

#include <cmath>

#include "Canvas.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "ViewTree.h"

namespace mac {
namespace {

constexpr double knobSize = 18, trackHeight = 4;

/// What a slider is set to, and by what the pointer and the keys set it.
struct Sliding {
    std::optional<Binding<double>> value;
    Slider::Range range;
    // Written by `arrange` and read by `setAt`; both must mean the same width, or the knob would
    // not follow the pointer.
    double width = 0;
    std::shared_ptr<PointerTarget> pointer = std::make_shared<PointerTarget>();
    std::shared_ptr<FocusTarget> focus = std::make_shared<FocusTarget>();

    // The lower limit keeps the divisions by it defined when both ends of the range are equal.
    double span() const { return std::max(range.maximum - range.minimum, 1e-9); }
    double fraction() const { return std::clamp((value->get() - range.minimum) / span(), 0.0, 1.0); }
    void set(double now) const {
        double step = range.step;
        // Steps count from the minimum, not from zero: with minimum 1 and step 2, 3.8 gives
        // round(1.4) = 1 step and so 3.
        if (step > 0) now = range.minimum + std::round((now - range.minimum) / step) * step;
        // Comes after the rounding, which can overshoot: from 0 to 1 with step 0.6, 1 rounds to
        // 1.2 and is brought back to 1.
        now = std::clamp(now, range.minimum, range.maximum);
        // A drag reports many places that round to the same number; the binding is written just
        // when the number differs.
        if (now != value->get()) value->set(now);
    }
    // The knob's middle travels from half a knob after the left edge to half a knob before the
    // right one. With width 118 there are 100 points of way, so x = 59 gives (59 - 9) / 100, the
    // middle of the range. Places beyond the ends are limited in `set`.
    void setAt(double x) const { set(range.minimum + (x - knobSize / 2) / std::max(1.0, width - knobSize) * span()); }
    bool key(const KeyEvent& event) const {
        // Without a step, 20 presses go from one end to the other.
        double by = range.step > 0 ? range.step : span() / 20;
        Key pressed = event.chord.key;
        if (pressed == Key::left || pressed == Key::down)
            set(value->get() - by);
        else if (pressed == Key::right || pressed == Key::up)
            set(value->get() + by);
        else
            return false;
        return true;
    }
    /// One dot for each step between the ends, while they can be told apart.
    int dots() const {
        // A range from 0 to 3 with step 1 gives 4, both ends included; `paint` leaves out the
        // first and the last, so 2 dots are seen.
        double count = range.step > 0 ? std::round(span() / range.step) + 1 : 0;
        return count <= 12 ? int(count) : 0;
    }
};

struct SliderElement : Element {
    std::shared_ptr<Sliding> sliding;
    Color tint;
    bool isFocused;
    Accessibility words;

    Size sizeThatFits(const Proposal& offered) override {
        bool isLimited = offered.width && std::isfinite(*offered.width);
        return {isLimited ? std::max(2 * knobSize, *offered.width) : 160, 22};
    }
    void arrange(Size size) override { sliding->width = size.width; }
    bool isHit(Point at) const override { return bounds().contains(at); }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return sliding->pointer; }
    std::shared_ptr<FocusTarget> focusTarget() const override { return sliding->focus; }
    const Accessibility* accessibility() const override { return &words; }

    void paint(Canvas& canvas) const override {
        constexpr Color groove{RGBA{0, 0, 0, 0.13f}, RGBA{1, 1, 1, 0.2f}};
        double start = knobSize / 2, room = bounds().width - knobSize, middle = bounds().height / 2;
        double x = start + room * sliding->fraction();
        auto bar = [&](double width) {
            return ShapePath::roundedRect({start - 2, middle - trackHeight / 2, width + 4, trackHeight},
                                          trackHeight / 2);
        };
        canvas.fill(bar(room), groove);
        canvas.fill(bar(x - start), tint);
        // Starts at 1 and stops before the last. With a count of 0 or 1 the loop doesn't run, so
        // `count - 1` is not zero in the division.
        for (int i = 1, count = sliding->dots(); i + 1 < count; ++i) {
            bool isPassed = start + room * i / (count - 1) <= x;
            Rect dot{start + room * i / (count - 1) - 1.5, middle - 1.5, 3, 3};
            canvas.fill(ShapePath::ellipse(dot), isPassed ? Color::white.opacity(0.7) : Color::primary.opacity(0.35));
        }
        Rect knob{x - knobSize / 2, middle - knobSize / 2, knobSize, knobSize};
        if (isFocused) canvas.stroke(ShapePath::ellipse(knob.inset(-1.5)), tint.opacity(0.5), {.width = 3});
        LayerEffects shadow{.shadow = Color::black.opacity(0.3), .shadowRadius = 1.5, .shadowOffset = {0, 0.7}};
        canvas.layer(shadow, [&] { canvas.fill(ShapePath::ellipse(knob), Color::white); });
    }
};

} // namespace

Slider::Slider(Binding<double> value, Range range) :
    View(describe([=](Context& context) {
        auto sliding = context.remember<Sliding>();
        sliding->value = value;
        sliding->range = range;
        bool isEnabled = context[env::isEnabled];
        // The handlers are kept in targets that `Sliding` itself owns. A shared pointer in them
        // would form a ring that keeps all of it alive.
        auto* raw = sliding.get();
        sliding->pointer->isEnabled = isEnabled;
        sliding->pointer->press = [raw](const PointerEvent& event) { raw->setAt(event.location.x); };
        // With a distance of 0 the knob follows from the first move after the press.
        sliding->pointer->drag =
            DragGesture{.changed = [raw](const DragValue& drag) { raw->setAt(drag.location.x); }, .minimumDistance = 0};
        sliding->focus->isEnabled = sliding->focus->takesFocus = isEnabled;
        sliding->focus->key = [raw](const KeyEvent& event) { return raw->key(event); };
        // The ring is decided while the element is built, so a change of focus needs a new build
        // to be seen.
        sliding->focus->changed = context.invalidation();

        auto element = std::make_unique<SliderElement>();
        element->sliding = sliding;
        element->tint = context[env::tint].opacity(isEnabled ? 1 : 0.4);
        element->isFocused = isEnabled && context.tree().showsFocus(*sliding->focus);
        element->words = {.role = Role::slider,
                          .isEnabled = isEnabled,
                          .number = value.get(),
                          .minimum = range.minimum,
                          .maximum = range.maximum,
                          .setNumber = [sliding](double now) { sliding->set(now); }};
        return element;
    })) {}

} // namespace mac
