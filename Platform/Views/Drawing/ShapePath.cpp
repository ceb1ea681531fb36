/*
 * Builds paths from moves, lines, curves and closes, and answers questions about them. Bounds and
 * hits are left to Qt through a converted path. Trimming is done here: each stretch becomes a
 * cubic curve, lengths are measured, and the curves at both ends are cut.
 */
#include "ShapePath.h"

#include <cmath>
#include <numbers>

#include "PainterTools.h"

namespace mac {

using Kind = ShapePath::Segment::Kind;

ShapePath& ShapePath::move(Point to) {
    segments_.push_back({Kind::move, {}, {}, to});
    return *this;
}

ShapePath& ShapePath::line(Point to) {
    // A path can't begin with a line, so the first point becomes a move. `arc` and `polyline` rely
    // on this.
    segments_.push_back({segments_.empty() ? Kind::move : Kind::line, {}, {}, to});
    return *this;
}

ShapePath& ShapePath::curve(Point control1, Point control2, Point to) {
    // Begins where the segment before it ends, so a move or line has to come first.
    segments_.push_back({Kind::curve, control1, control2, to});
    return *this;
}

ShapePath& ShapePath::close() {
    // Holds no point: who needs the end must remember the last move, as `trimmed` does.
    segments_.push_back({Kind::close, {}, {}, {}});
    return *this;
}

ShapePath& ShapePath::arc(Point center, double radius, double startAngle, double endAngle) {
    double from = startAngle * std::numbers::pi / 180, to = endAngle * std::numbers::pi / 180;
    // No part is longer than a quarter turn, where one curve is still close to the circle. The
    // tiny amount taken off keeps rounding from turning 270 degrees into four parts; an arc of no
    // length still gets one.
    int parts = std::max(1, int(std::ceil(std::abs(to - from) / (std::numbers::pi / 2) - 1e-9)));
    double step = (to - from) / parts;
    // How far the control points lie from the ends along the tangents: about 0.5523 of the radius
    // for a quarter. It turns negative with the step, so arcs run backwards too.
    double reach = 4.0 / 3 * std::tan(step / 4) * radius;
    auto at = [&](double angle) {
        return Point{center.x + radius * std::cos(angle), center.y + radius * std::sin(angle)};
    };
    line(at(from));
    for (int i = 0; i < parts; ++i) {
        double a = from + i * step, b = a + step;
        Point start = at(a), end = at(b);
        curve({start.x - reach * std::sin(a), start.y + reach * std::cos(a)},
              {end.x + reach * std::sin(b), end.y - reach * std::cos(b)}, end);
    }
    return *this;
}

ShapePath ShapePath::rect(const Rect& r) {
    ShapePath path;
    path.move({r.x, r.y}).line({r.right(), r.y}).line({r.right(), r.bottom()}).line({r.x, r.bottom()}).close();
    return path;
}

ShapePath ShapePath::ellipse(const Rect& r) {
    constexpr double k = 0.5522847498;
    Point c = r.center();
    double a = r.width / 2, b = r.height / 2;
    ShapePath path;
    // Starts at the right and goes on through the bottom, so this is where the fractions of `trim`
    // count from.
    path.move({c.x + a, c.y})
        .curve({c.x + a, c.y + k * b}, {c.x + k * a, c.y + b}, {c.x, c.y + b})
        .curve({c.x - k * a, c.y + b}, {c.x - a, c.y + k * b}, {c.x - a, c.y})
        .curve({c.x - a, c.y - k * b}, {c.x - k * a, c.y - b}, {c.x, c.y - b})
        .curve({c.x + k * a, c.y - b}, {c.x + a, c.y - k * b}, {c.x + a, c.y})
        .close();
    return path;
}

ShapePath ShapePath::roundedRect(const Rect& r, double radius) {
    double half = std::min(r.width, r.height) / 2;
    // Also takes an infinite radius, as `Capsule` gives.
    radius = std::min(radius, half);
    if (radius <= 0) return rect(r);
    // Each corner is one curve that begins before the circle would and passes through the circle's middle.
    double begin = std::min(radius * 1.28, half);
    // The middle of a cubic is (P0 + 3 P1 + 3 P2 + P3) / 8. Measured from the side, that is (begin
    // + 3 control) / 8, which has to equal radius * (1 - √½). Radius 10 with room to spare begins
    // at 12.8 and has its control at about 3.54.
    double control = (8 * radius * (1 - std::numbers::sqrt2 / 2) - begin) / 3;
    double left = r.x, top = r.y, right = r.right(), bottom = r.bottom();
    ShapePath path;
    path.move({left + begin, top})
        .line({right - begin, top})
        .curve({right - control, top}, {right, top + control}, {right, top + begin})
        .line({right, bottom - begin})
        .curve({right, bottom - control}, {right - control, bottom}, {right - begin, bottom})
        .line({left + begin, bottom})
        .curve({left + control, bottom}, {left, bottom - control}, {left, bottom - begin})
        .line({left, top + begin})
        .curve({left, top + control}, {left + control, top}, {left + begin, top})
        .close();
    return path;
}

ShapePath ShapePath::polyline(const std::vector<Point>& points) {
    ShapePath path;
    for (auto& point : points)
        path.line(point);
    return path;
}

ShapePath ShapePath::moved(Point by) const {
    ShapePath result = *this;
    for (auto& s : result.segments_) {
        s.control1 = s.control1 + by;
        s.control2 = s.control2 + by;
        s.end = s.end + by;
    }
    return result;
}

// Qt measures the curve itself here, not its control points, which may lie further out.
Rect ShapePath::bounds() const { return fromQt(toQt(*this).boundingRect()); }

bool ShapePath::contains(Point point) const { return toQt(*this).contains(toQt(point)); }

namespace {

// A cubic from `a` to `d`, pulled by `b` and `c`. Repeated halfway points at `t` give the place on
// it, and the same points are the controls of the two pieces, so a cut keeps the course.
struct Curve {
    Point a, b, c, d;

    static Point between(Point p, Point q, double t) { return {p.x + (q.x - p.x) * t, p.y + (q.y - p.y) * t}; }
    Point at(double t) const {
        Point ab = between(a, b, t), bc = between(b, c, t), cd = between(c, d, t);
        return between(between(ab, bc, t), between(bc, cd, t), t);
    }
    Curve until(double t) const {
        Point ab = between(a, b, t), bc = between(b, c, t), abc = between(ab, bc, t);
        return {a, ab, abc, at(t)};
    }
    Curve since(double t) const {
        Point bc = between(b, c, t), cd = between(c, d, t), bcd = between(bc, cd, t);
        return {at(t), bcd, cd, d};
    }
    double length() const {
        double sum = 0;
        Point last = a;
        // Sixteen straight pieces: exact for a line, slightly short for a bend.
        for (int i = 1; i <= 16; ++i) {
            Point next = at(i / 16.0);
            sum += std::hypot(next.x - last.x, next.y - last.y);
            last = next;
        }
        return sum;
    }
};

} // namespace

ShapePath ShapePath::trimmed(double from, double to) const {
    std::vector<Curve> curves;
    Point current, start;
    for (auto& s : segments_) {
        if (s.kind == Kind::move) start = s.end;
        // Closing leads back to the last move.
        Point end = s.kind == Kind::close ? start : s.end;
        if (s.kind == Kind::curve) curves.push_back({current, s.control1, s.control2, end});
        // With controls at the thirds, equal steps of `t` are equal distances along a line.
        // Stretches of no length are left out.
        if ((s.kind == Kind::line || s.kind == Kind::close) && current != end)
            curves.push_back(
                {current, Curve::between(current, end, 1 / 3.0), Curve::between(current, end, 2 / 3.0), end});
        current = end;
    }
    double total = 0;
    for (auto& curve : curves)
        total += curve.length();

    ShapePath result;
    double done = 0, first = std::clamp(from, 0.0, 1.0) * total, last = std::clamp(to, 0.0, 1.0) * total;
    bool isOpen = false;
    for (auto& whole : curves) {
        double length = whole.length(), begin = done, end = done + length;
        done = end;
        if (length <= 0 || end <= first || begin >= last) continue;
        Curve part = whole;
        // The end is cut first, so the start becomes a share of what is left: to keep 2 to 8 of a
        // length of 10, cut at 0.8, then at 2 / 8 = 0.25. Shares of length serve as `t`, which is
        // only close on bent curves.
        if (last < end) part = part.until((last - begin) / length);
        if (first > begin) part = part.since((first - begin) / (std::min(last, end) - begin));
        if (!isOpen) result.move(part.a);
        isOpen = true;
        result.curve(part.b, part.c, part.d);
    }
    return result;
}

} // namespace mac
