/*
 * Builds views out of outlines, which are functions from a rectangle to a path. `Shape` keeps its
 * outline and makes a new view for each fill or stroke; the element then asks the outline for a
 * path in its own bounds when it paints or is hit. Rounded and trimmed outlines have types of
 * their own, so that `insetBy` and the element can find them inside a `std::function` and change
 * their numbers.
 */
#include "Shape.h"

#include <cmath>

#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Moving.h"

namespace mac {
namespace {

using Outline = std::function<ShapePath(const Rect&)>;

struct RoundedOutline {
    double radius, inset = 0;
    /// The corners stay around the same middle, so that the distance is the same all around.
    ShapePath operator()(const Rect& rect) const {
        // Radius 12 with an inset of 2 becomes 10. An inset beyond the radius gives square
        // corners, a negative one rounder corners.
        return ShapePath::roundedRect(rect.inset(inset), std::max(0.0, radius - inset));
    }
};

struct TrimmedOutline {
    Outline whole;
    double from, to;
    ShapePath operator()(const Rect& rect) const { return whole(rect).trimmed(from, to); }
};

// Insets of a rounded outline add up, 2 and 3 to 5, and its radius follows. A trimmed one is inset
// inside the trim and stays a `TrimmedOutline`, which `outlineNow` relies on. Others just get a
// smaller rectangle.
Outline insetBy(double by, const Outline& outline) {
    if (by == 0) return outline;
    if (auto* rounded = outline.target<RoundedOutline>()) return RoundedOutline{rounded->radius, rounded->inset + by};
    if (auto* trimmed = outline.target<TrimmedOutline>())
        return TrimmedOutline{insetBy(by, trimmed->whole), trimmed->from, trimmed->to};
    return [outline, by](const Rect& rect) { return outline(rect.inset(by)); };
}

/// Shapes take all the room they are offered, 10 points when nobody says.
struct ShapeElement : Element {
    Outline outline;
    std::shared_ptr<Moving<Paint>> paint_;
    std::optional<StrokeStyle> stroke;
    bool isInside = false;
    // Set only when there is a stroke, as `end` is only for a trimmed outline.
    std::shared_ptr<Moving<double>> width;
    /// Where a trimmed outline ends.
    std::shared_ptr<Moving<double>> end;

    ShapePath outlineNow(Canvas& canvas, double inset = 0) const {
        // A copy, so the moving end can be written into it while the element's own outline keeps
        // the final one.
        Outline now = insetBy(inset, outline);
        if (auto* trimmed = now.target<TrimmedOutline>()) trimmed->to = end->at(canvas);
        return now(bounds());
    }
    Size sizeThatFits(const Proposal& p) override { return {p.width.value_or(10), p.height.value_or(10)}; }
    void paint(Canvas& canvas) const override {
        if (!stroke) return canvas.fill(outlineNow(canvas), paint_->at(canvas), bounds());
        StrokeStyle style = *stroke;
        style.width = width->at(canvas);
        // A line of width 4 is drawn along an outline 2 further in, and so just reaches the edge.
        canvas.stroke(outlineNow(canvas, isInside ? style.width / 2 : 0), paint_->at(canvas), style, bounds());
    }
    // Goes by the paint and trim being moved to, not by what shows on the way. Strokes are never
    // hit, nor is a colour that is clear in both schemes; a gradient is, however clear.
    bool isHit(Point p) const override {
        auto* color = std::get_if<Color>(&paint_->target().value());
        bool isClear = color && color->light.alpha == 0 && color->dark.alpha == 0;
        return !stroke && !isClear && bounds().contains(p) && outline(bounds()).contains(p);
    }
};

View shape(Outline outline, std::optional<Paint> paint, std::optional<StrokeStyle> stroke = {}, bool isInside = false) {
    return describe([=](Context& context) -> std::unique_ptr<Element> {
        auto element = std::make_unique<ShapeElement>();
        element->outline = outline;
        // Without a paint of its own, the shape takes the foreground colour of where it is built.
        element->paint_ = Moving<Paint>::make(context, paint ? *paint : context[env::foreground]);
        element->stroke = stroke;
        element->isInside = isInside;
        if (stroke) element->width = Moving<double>::make(context, stroke->width);
        if (auto* trimmed = outline.target<TrimmedOutline>())
            element->end = Moving<double>::make(context, trimmed->to, 1);
        return element;
    });
}

} // namespace

// The base is initialised first and copies the outline, so moving it into the member afterwards is
// fine.
Shape::Shape(Outline outline) : View(shape(outline, {})), outline_(std::move(outline)) {}

View Shape::fill(Paint paint) const { return shape(outline_, std::move(paint)); }
View Shape::stroke(Paint paint, StrokeStyle style) const { return shape(outline_, std::move(paint), std::move(style)); }
View Shape::strokeBorder(Paint paint, double width) const {
    return shape(outline_, std::move(paint), StrokeStyle{.width = width}, true);
}
Shape Shape::inset(double by) const { return Shape(insetBy(by, outline_)); }
Shape Shape::trim(double from, double to) const { return Shape(TrimmedOutline{outline_, from, to}); }

// The largest square in the middle: 100 by 40 gives a side of 40, moved in by 30.
static Rect square(const Rect& r) {
    double side = std::min(r.width, r.height);
    return {r.x + (r.width - side) / 2, r.y + (r.height - side) / 2, side, side};
}

Rectangle::Rectangle() : Shape(&ShapePath::rect) {}
RoundedRectangle::RoundedRectangle(double radius) : Shape(RoundedOutline{radius}) {}
// `roundedRect` cuts the radius to half the shorter side. Infinity less an inset is still
// infinity, so an inset capsule stays one.
Capsule::Capsule() : Shape(RoundedOutline{infinity}) {}
Circle::Circle() : Shape([](const Rect& rect) { return ShapePath::ellipse(square(rect)); }) {}
Ellipse::Ellipse() : Shape(&ShapePath::ellipse) {}

View::View(Color color) : View(Rectangle().fill(color)) {}
View::View(LinearGradient gradient) : View(Rectangle().fill(std::move(gradient))) {}
View::View(RadialGradient gradient) : View(Rectangle().fill(std::move(gradient))) {}
View::View(AngularGradient gradient) : View(Rectangle().fill(std::move(gradient))) {}

} // namespace mac
