/*
 * Draws a thumb over the edge of a scrolled content and turns presses and drags on it into
 * scrolling. The thumb's geometry is worked out anew from the shared `Scrolling` whenever it is
 * painted, hit or dragged, so it has no state of its own to go stale. Presses and drags work
 * together through one remembered offset, which is set only while the thumb is held.
 */
#include "ScrollBar.h"

#include "Canvas.h"

namespace mac {

namespace {

constexpr double thickness = 7, margin = 2, shortest = 28;

/// Where the thumb is, along the bar.
struct Thumb {
    Thumb(const Scrolling& scrolling, Axis axis) {
        // Picks the measure along the axis from a size or a point alike, so the code below is
        // written once for both directions.
        auto along = [axis](auto of) {
            if constexpr (requires { of.width; })
                return axis == Axis::vertical ? of.height : of.width;
            else
                return axis == Axis::vertical ? of.y : of.x;
        };
        furthest = along(scrolling.furthest());
        visible = along(scrolling.visible);
        const double track = visible - 2 * margin;
        // With nothing to scroll or no room for the shortest thumb, the length stays 0, which
        // means that no bar is shown. It also keeps the division by `furthest` below away from
        // zero.
        if (furthest <= 0 || track < shortest) return;
        // The thumb's share of the track is the visible share of the content. With 400 of 1000
        // visible, the track is 396, the thumb 158.4 and the room 237.6; an offset of 300 out of
        // 600 starts it at 120.8. A content of 10000 would give 15.84, which is raised to 28.
        length = std::max(shortest, track * visible / along(scrolling.content));
        room = track - length;
        start = margin + room * along(scrolling.offset) / furthest;
    }
    bool isShown() const { return length > 0; }
    /// How much of the content a distance on the bar stands for.
    double contentFor(double distance) const { return room > 0 ? distance * furthest / room : 0; }

    double start = 0, length = 0, room = 0, furthest = 0, visible = 0;
};

struct Bar : Element {
    std::shared_ptr<Scrolling> scrolling;
    std::shared_ptr<PointerTarget> target;
    Axis axis;

    Bar(std::shared_ptr<Scrolling> given, std::shared_ptr<PointerTarget> pointer, Axis along) :
        scrolling(std::move(given)), target(std::move(pointer)), axis(along) {}

    /// A stretch of the bar.
    Rect part(double start, double length) const {
        // The bar lies at the right edge, or at the bottom one for a sideways area.
        auto area = bounds();
        if (axis == Axis::vertical) return {area.right() - thickness - margin, start, thickness, length};
        return {start, area.bottom() - thickness - margin, length, thickness};
    }

    bool isHit(Point point) const override {
        Thumb thumb(*scrolling, axis);
        // The whole length of the bar can be hit, widened by the margin so that it reaches the
        // edge. Without a thumb, the pointer goes to the content below.
        return thumb.isShown() && part(0, thumb.visible).inset(-margin).contains(point);
    }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return target; }

    void paint(Canvas& canvas) const override {
        constexpr Color color{RGBA{0, 0, 0, 0.28f}, RGBA{1, 1, 1, 0.32f}};
        if (Thumb thumb(*scrolling, axis); thumb.isShown())
            canvas.fill(ShapePath::roundedRect(part(thumb.start, thumb.length), thickness / 2), color);
    }
};

} // namespace

std::unique_ptr<Element> scrollBar(Context& context, std::shared_ptr<Scrolling> scrolling, Axis axis,
                                   std::function<void()> moved) {
    const bool isVertical = axis == Axis::vertical;
    // Where the content was when the thumb was taken hold of.
    auto start = context.remember<std::optional<Point>>(std::uint64_t(axis));
    // The axis serves as the key, so a vertical and a horizontal bar in one context don't share
    // their targets or held offsets.
    auto target = context.remember<PointerTarget>(std::uint64_t(axis));
    auto along = [isVertical](double distance) { return isVertical ? Point{0, distance} : Point{distance, 0}; };
    target->press = [=](const PointerEvent& event) {
        const Thumb thumb(*scrolling, axis);
        const double at = isVertical ? event.location.y : event.location.x;
        // Forgets the last hold first, so that a drag which begins beside the thumb only turns a
        // page and moves nothing more.
        start->reset();
        if (at >= thumb.start && at <= thumb.start + thumb.length)
            *start = scrolling->offset;
        else if (scrolling->moveBy(along(at < thumb.start ? -scrollPage(thumb.visible) : scrollPage(thumb.visible))))
            moved();
    };
    // The distance is added to the offset from the time of the press, not to the present one, so a
    // thumb pulled past the end and back stays under the pointer. A minimum distance of 0 lets it
    // follow from the first movement.
    target->drag = DragGesture{.changed =
                                   [=](const DragValue& drag) {
                                       if (!*start) return;
                                       const Point pull = drag.translation();
                                       const double by =
                                           Thumb(*scrolling, axis).contentFor(isVertical ? pull.y : pull.x);
                                       if (scrolling->moveTo(**start + along(by))) moved();
                                   },
                               .minimumDistance = 0};
    return std::make_unique<Bar>(scrolling, target, axis);
}

} // namespace mac
