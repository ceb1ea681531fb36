/*
 * Holds the limits of scrolling and the bar that shows and changes the offset. The bar works out
 * its thumb from the shared Scrolling whenever it is asked, so it follows movement from elsewhere
 * too. Dragging goes the other way: the distance of the pointer is turned into an offset, moveTo
 * limits it, and the callback runs only if something changed.
 */
#include "ScrollBar.h"

#include "Canvas.h"

namespace mac {

Point Scrolling::furthest() const {
    // Content smaller than the visible part gives 0, which also keeps the ranges for clamp in
    // moveTo valid.
    return {std::max(0.0, content.width - visible.width), std::max(0.0, content.height - visible.height)};
}

// Returns whether the offset changed, so a move against the end reports false.
bool Scrolling::moveTo(Point to) {
    auto most = furthest();
    Point next{std::clamp(to.x, 0.0, most.x), std::clamp(to.y, 0.0, most.y)};
    if (next == offset) return false;
    offset = next;
    return true;
}

namespace {

constexpr double thickness = 7, margin = 2, shortest = 28;

struct Bar : Element {
    std::shared_ptr<Scrolling> scrolling;
    std::shared_ptr<PointerTarget> target;
    Axis axis;

    Bar(std::shared_ptr<Scrolling> given, std::shared_ptr<PointerTarget> pointer, Axis along) :
        scrolling(std::move(given)), target(std::move(pointer)), axis(along) {}

    double along(Size size) const { return axis == Axis::vertical ? size.height : size.width; }
    double along(Point point) const { return axis == Axis::vertical ? point.y : point.x; }

    double track() const { return along(bounds().size()) - 2 * margin; }
    double length() const {
        // The thumb covers the same part of the track as the visible part does of the content, but
        // stays long enough to take hold of.
        return std::max(shortest, track() * along(scrolling->visible) / along(scrolling->content));
    }

    Rect thumb() const {
        auto furthest = along(scrolling->furthest());
        // An empty place means that no thumb is drawn: all the content fits, or the track is too
        // short. It also keeps the division below from having a zero divisor.
        if (furthest <= 0 || track() < shortest) return {};
        // For a bar and a visible height of 204 and a content of 816, the track is 200, the thumb
        // 50 and the furthest offset 612. An offset of 306 puts the thumb at 2 + 150 * 306 / 612 =
        // 77.
        auto start = margin + (track() - length()) * along(scrolling->offset) / furthest;
        auto area = bounds();
        if (axis == Axis::vertical) return {area.right() - thickness - margin, start, thickness, length()};
        return {start, area.bottom() - thickness - margin, length(), thickness};
    }

    // Reaches a little beyond what is drawn, so the thumb is easier to hit.
    bool isHit(Point point) const override { return thumb().inset(-margin).contains(point); }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return target; }

    void paint(Canvas& canvas) const override {
        constexpr Color color{RGBA{0, 0, 0, 0.28f}, RGBA{1, 1, 1, 0.32f}};
        if (auto place = thumb(); !place.isEmpty()) canvas.fill(ShapePath::roundedRect(place, thickness / 2), color);
    }
};

} // namespace

std::unique_ptr<Element> scrollBar(Context& context, std::shared_ptr<Scrolling> scrolling, Axis axis,
                                   std::function<void()> moved) {
    // The axis serves as the key, so that a vertical and a horizontal bar in the same place keep
    // separate starting points and targets.
    auto start = context.remember<Point>(std::uint64_t(axis));
    auto target = context.remember<PointerTarget>(std::uint64_t(axis));
    auto bar = std::make_unique<Bar>(scrolling, target, axis);
    // Where the thumb was is remembered when it is pressed; the distance then counts in lengths of the content.
    target->press = [start, scrolling](const PointerEvent&) { *start = scrolling->offset; };
    target->drag =
        DragGesture{.changed =
                        [start, scrolling, axis, moved](const DragValue& drag) {
                            bool isVertical = axis == Axis::vertical;
                            auto visible = isVertical ? scrolling->visible.height : scrolling->visible.width;
                            auto content = isVertical ? scrolling->content.height : scrolling->content.width;
                            auto track = visible - 2 * margin;
                            // The way the thumb can travel, with the same least length as in Bar;
                            // if the two differed, the thumb would drift from the pointer.
                            auto room = track - std::max(shortest, track * visible / content);
                            if (room <= 0) return;
                            auto pull = isVertical ? drag.translation().y : drag.translation().x;
                            // With the numbers above, 75 of the 150 points of travel move the
                            // content by 75 * 612 / 150 = 306.
                            auto distance = pull * (content - visible) / room;
                            // Counts from the offset at the press, so the steps of a drag don't
                            // add up and a pull beyond the end can be undone by going back.
                            if (scrolling->moveTo(*start + (isVertical ? Point{0, distance} : Point{distance, 0})))
                                moved();
                        },
                    .minimumDistance = 0};
    return bar;
}

} // namespace mac
