#pragma once

#include <vector>

#include "Geometry.h"

namespace mac {

struct StrokeStyle {
    enum class Cap { butt, round, square };
    enum class Join { miter, round, bevel };
    double width = 1;
    Cap cap = Cap::butt;
    Join join = Join::miter;
    std::vector<double> dash;
    double dashPhase = 0;
    bool operator==(const StrokeStyle&) const = default;
};

/// An outline of lines and curves.
class ShapePath {
public:
    struct Segment {
        enum class Kind { move, line, curve, close } kind;
        Point control1, control2, end;
        bool operator==(const Segment&) const = default;
    };

    ShapePath& move(Point to);
    ShapePath& line(Point to);
    ShapePath& curve(Point control1, Point control2, Point to);
    /// Degrees, clockwise, 0 at the trailing side. Joins on with a line when the path has begun.
    ShapePath& arc(Point center, double radius, double startAngle, double endAngle);
    ShapePath& close();
    /// Takes in another outline; one that runs the other way round leaves a hole.
    ShapePath& add(const ShapePath& other) {
        segments_.insert(segments_.end(), other.segments_.begin(), other.segments_.end());
        return *this;
    }

    static ShapePath rect(const Rect& rect);
    static ShapePath ellipse(const Rect& rect);
    /// Continuous corners: the curvature grows gently, as in everything that the platform draws.
    static ShapePath roundedRect(const Rect& rect, double radius);
    static ShapePath polyline(const std::vector<Point>& points);

    /// The part between two fractions of its length.
    ShapePath trimmed(double from, double to) const;
    ShapePath moved(Point by) const;

    const std::vector<Segment>& segments() const { return segments_; }
    Rect bounds() const;
    bool contains(Point point) const;
    bool isEmpty() const { return segments_.empty(); }
    bool operator==(const ShapePath&) const = default;

private:
    std::vector<Segment> segments_;
};

} // namespace mac
