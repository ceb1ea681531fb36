/*
 * Defines the plain values that layout and drawing share: points, sizes, rectangles, alignments
 * and offers of space. They own nothing, and the methods of Point and Rect return new values
 * instead of changing the old ones. In a layout pass a Proposal goes from parent to child, the
 * child answers with a Size, and the parent places it in a Rect, as AdaptiveGrid does with its
 * cells.
 */
#pragma once

#include <algorithm>
#include <limits>
#include <optional>

namespace mac {

/// All measures are points; y grows downwards.
inline constexpr double infinity = std::numeric_limits<double>::infinity();

struct Point {
    double x = 0, y = 0;
    bool operator==(const Point&) const = default;
    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
};

struct Size {
    double width = 0, height = 0;
    bool operator==(const Size&) const = default;
};

// Right and bottom are derived from origin and size, so a change of `x` or `y` moves the whole
// rectangle rather than one edge.
struct Rect {
    double x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;

    Point origin() const { return {x, y}; }
    Size size() const { return {width, height}; }
    Point center() const { return {x + width / 2, y + height / 2}; }
    double right() const { return x + width; }
    double bottom() const { return y + height; }
    // Negative measures count as empty too; inset can produce them.
    bool isEmpty() const { return width <= 0 || height <= 0; }
    // The left and top edges belong to the rectangle, the right and bottom ones don't, so a point
    // on the border of two neighbours lies in just one of them.
    bool contains(Point p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < bottom(); }
    // Rectangles that merely touch don't intersect: one from 0 to 10 and one from 10 to 20 share
    // no area.
    bool intersects(const Rect& r) const { return x < r.right() && r.x < right() && y < r.bottom() && r.y < bottom(); }

    // A negative `by` enlarges. Insetting a width of 10 by 6 gives -2, which isEmpty reports as
    // empty.
    Rect inset(double by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
    Rect moved(Point by) const { return {x + by.x, y + by.y, width, height}; }
    // An empty rectangle adds nothing, not even its position; otherwise a default one would
    // stretch the result to (0, 0).
    Rect united(const Rect& r) const {
        if (isEmpty()) return r;
        if (r.isEmpty()) return *this;
        double left = std::min(x, r.x), top = std::min(y, r.y);
        return {left, top, std::max(right(), r.right()) - left, std::max(bottom(), r.bottom()) - top};
    }
    // Without overlap the measures stop at 0 instead of going negative: 0 to 10 with 20 to 25
    // gives left 20 and width max(0, 10 - 20) = 0.
    Rect intersected(const Rect& r) const {
        double left = std::max(x, r.x), top = std::max(y, r.y);
        return {left, top, std::max(0.0, std::min(right(), r.right()) - left),
                std::max(0.0, std::min(bottom(), r.bottom()) - top)};
    }
};

/// A place inside a rectangle: (0, 0) is its top leading corner, (1, 1) its bottom trailing one.
struct UnitPoint {
    double x = 0.5, y = 0.5;
    bool operator==(const UnitPoint&) const = default;
    // For a rectangle with x 10 and width 200, an x of 0.5 gives 10 + 0.5 * 200 = 110. Values
    // outside 0 to 1 give points outside the rectangle.
    Point in(const Rect& r) const { return {r.x + x * r.width, r.y + y * r.height}; }

    static const UnitPoint center, top, bottom, leading, trailing;
    static const UnitPoint topLeading, topTrailing, bottomLeading, bottomTrailing;
};
// Defined out here because a class is incomplete inside its own body and can't have constexpr
// members of its own type there.
inline constexpr UnitPoint UnitPoint::center{0.5, 0.5}, UnitPoint::top{0.5, 0}, UnitPoint::bottom{0.5, 1},
    UnitPoint::leading{0, 0.5}, UnitPoint::trailing{1, 0.5}, UnitPoint::topLeading{0, 0}, UnitPoint::topTrailing{1, 0},
    UnitPoint::bottomLeading{0, 1}, UnitPoint::bottomTrailing{1, 1};

enum class HorizontalAlignment { leading, center, trailing };
enum class VerticalAlignment { top, center, bottom, firstTextBaseline, lastTextBaseline };

struct Alignment {
    HorizontalAlignment horizontal = HorizontalAlignment::center;
    VerticalAlignment vertical = VerticalAlignment::center;
    bool operator==(const Alignment&) const = default;

    static const Alignment center, top, bottom, leading, trailing;
    static const Alignment topLeading, topTrailing, bottomLeading, bottomTrailing;
};
inline constexpr Alignment Alignment::center{HorizontalAlignment::center, VerticalAlignment::center},
    Alignment::top{HorizontalAlignment::center, VerticalAlignment::top},
    Alignment::bottom{HorizontalAlignment::center, VerticalAlignment::bottom},
    Alignment::leading{HorizontalAlignment::leading, VerticalAlignment::center},
    Alignment::trailing{HorizontalAlignment::trailing, VerticalAlignment::center},
    Alignment::topLeading{HorizontalAlignment::leading, VerticalAlignment::top},
    Alignment::topTrailing{HorizontalAlignment::trailing, VerticalAlignment::top},
    Alignment::bottomLeading{HorizontalAlignment::leading, VerticalAlignment::bottom},
    Alignment::bottomTrailing{HorizontalAlignment::trailing, VerticalAlignment::bottom};

enum class Axis { horizontal, vertical };

/// The size that a parent offers. A missing measure asks for the ideal one; 0 for the least, `infinity` for the most.
struct Proposal {
    // An empty measure differs from 0: sizeThatFits in AdaptiveGrid replaces only the empty one
    // with a width of its own choice.
    std::optional<double> width, height;
    bool operator==(const Proposal&) const = default;

    Proposal() = default;
    Proposal(std::optional<double> w, std::optional<double> h) : width(w), height(h) {}
    // Not explicit, so that a Size can be passed wherever a Proposal is expected; both measures
    // are then set.
    Proposal(Size size) : width(size.width), height(size.height) {}
};

/// `{.horizontal = 8}`, `{.top = 4, .leading = 12}`; what overlaps adds up.
struct Padding {
    double all = 0, horizontal = 0, vertical = 0, top = 0, leading = 0, bottom = 0, trailing = 0;

    // With all = 4, horizontal = 8 and leading = 12 this gives 24, while right() gives 12.
    double left() const { return all + horizontal + leading; }
    double right() const { return all + horizontal + trailing; }
    double above() const { return all + vertical + top; }
    double below() const { return all + vertical + bottom; }
};

/// `{.width = 20, .height = 20}` fixes a size; `{.maxWidth = infinity, .alignment = Alignment::leading}` fills the
/// width.
struct Frame {
    // Each measure is optional, so one that was left out can be told from one that was set to 0.
    std::optional<double> width, height;
    std::optional<double> minWidth, idealWidth, maxWidth;
    std::optional<double> minHeight, idealHeight, maxHeight;
    Alignment alignment = Alignment::center;
};

} // namespace mac
