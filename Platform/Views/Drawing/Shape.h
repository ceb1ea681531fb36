#pragma once

#include <functional>

#include "ShapePath.h"
#include "View.h"

namespace mac {

/// An outline that fits itself into the room it gets. Used as a view it is filled with the foreground colour.
///
///     Capsule().fill(palette.gradient)
///     RoundedRectangle(12).strokeBorder(Theme::separator)
class Shape : public View {
public:
    explicit Shape(std::function<ShapePath(const Rect&)> outline);

    View fill(Paint paint) const;
    /// Along the outline, half of it outside.
    View stroke(Paint paint, StrokeStyle style = {}) const;
    View stroke(Paint paint, double width) const { return stroke(std::move(paint), StrokeStyle{.width = width}); }
    /// Wholly inside the outline.
    View strokeBorder(Paint paint, double width = 1) const;

    /// Smaller on every side; negative grows.
    Shape inset(double by) const;
    /// The part of the outline between two fractions of its length.
    Shape trim(double from, double to) const;

    ShapePath path(const Rect& rect) const { return outline_(rect); }

private:
    std::function<ShapePath(const Rect&)> outline_;
};

struct Rectangle : Shape {
    Rectangle();
};
struct RoundedRectangle : Shape {
    explicit RoundedRectangle(double cornerRadius);
};
struct Capsule : Shape {
    Capsule();
};
struct Circle : Shape {
    Circle();
};
struct Ellipse : Shape {
    Ellipse();
};

} // namespace mac
