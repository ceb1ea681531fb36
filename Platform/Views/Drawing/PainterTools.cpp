/*
 * Turns this layer's paths, paints and strokes into Qt's, and feeds colours, paints and paths into
 * a `Hash`. Most of the work lies where the two sides measure differently: radial stops count from
 * the centre, angles run the other way, and dashes are measured in pen widths. The conversions
 * keep no state and build a new Qt value on each call.
 */
#include "PainterTools.h"

namespace mac {

QPainterPath toQt(const ShapePath& path) {
    using Kind = ShapePath::Segment::Kind;
    QPainterPath result;
    // A curve takes three elements in Qt's path, so this is enough for any mix of segments.
    result.reserve(int(path.segments().size()) * 3);
    for (auto& s : path.segments())
        switch (s.kind) {
        case Kind::move: result.moveTo(toQt(s.end)); break;
        case Kind::line: result.lineTo(toQt(s.end)); break;
        case Kind::curve: result.cubicTo(toQt(s.control1), toQt(s.control2), toQt(s.end)); break;
        case Kind::close: result.closeSubpath(); break;
        }
    // Parts that overlap in the same direction stay filled; Qt's default rule would leave holes
    // there.
    result.setFillRule(Qt::WindingFill);
    return result;
}

static void setStops(QGradient& into, const Gradient& gradient, ColorScheme scheme) {
    QGradientStops stops;
    // Qt takes locations from 0 to 1 only, in rising order. The clamp sees to the range; the order
    // is up to the caller.
    for (auto& stop : gradient.stops)
        stops.append({std::clamp(stop.location, 0.0, 1.0), toQt(stop.color.in(scheme))});
    into.setStops(stops);
    // A colour that fades to clear keeps its hue on the way.
    into.setInterpolationMode(QGradient::ColorInterpolation);
}

QBrush toQt(const Paint& paint, const Rect& area, ColorScheme scheme) {
    // One overload for each kind of paint, picked by `std::visit`. Unit points are placed in
    // `area`, colours are settled for the scheme.
    struct Maker {
        const Rect& area;
        ColorScheme scheme;

        QBrush operator()(const Color& color) const { return toQt(color.in(scheme)); }
        QBrush operator()(const LinearGradient& g) const {
            QLinearGradient result(toQt(g.start.in(area)), toQt(g.end.in(area)));
            setStops(result, g.gradient, scheme);
            return result;
        }
        QBrush operator()(const RadialGradient& g) const {
            QRadialGradient result(toQt(g.center.in(area)), std::max(g.endRadius, 0.001));
            // Qt's gradient starts at the centre, so the stops move outwards. With radii 20 and
            // 100, location 0 becomes 0.2 and 0.5 becomes 0.6. The least radius of 0.001 keeps the
            // division from being by zero.
            Gradient scaled = g.gradient;
            for (auto& stop : scaled.stops)
                stop.location =
                    (g.startRadius + stop.location * (g.endRadius - g.startRadius)) / std::max(g.endRadius, 0.001);
            setStops(result, scaled, scheme);
            return result;
        }
        QBrush operator()(const AngularGradient& g) const {
            // Qt's runs the other way round.
            QConicalGradient result(toQt(g.center.in(area)), -g.startAngle);
            Gradient turned;
            // More than a full turn is cut to one. From 0 to 180 degrees the span is 0.5: stops 0
            // and 1 become 1 and 0.5, and going backwards through them keeps the locations rising.
            double span = std::min((g.endAngle - g.startAngle) / 360, 1.0);
            for (auto stop = g.gradient.stops.rbegin(); stop != g.gradient.stops.rend(); ++stop)
                turned.stops.push_back({stop->color, 1 - stop->location * span});
            setStops(result, turned, scheme);
            return result;
        }
    };
    return std::visit(Maker{area, scheme}, paint.value());
}

static Qt::PenCapStyle toQt(StrokeStyle::Cap cap) {
    switch (cap) {
    case StrokeStyle::Cap::butt: break;
    case StrokeStyle::Cap::round: return Qt::RoundCap;
    case StrokeStyle::Cap::square: return Qt::SquareCap;
    }
    return Qt::FlatCap;
}

static Qt::PenJoinStyle toQt(StrokeStyle::Join join) {
    switch (join) {
    case StrokeStyle::Join::miter: break;
    case StrokeStyle::Join::round: return Qt::RoundJoin;
    case StrokeStyle::Join::bevel: return Qt::BevelJoin;
    }
    return Qt::MiterJoin;
}

QPen toQt(const StrokeStyle& style, const QBrush& brush) {
    QPen pen(brush, style.width, Qt::SolidLine, toQt(style.cap), toQt(style.join));
    if (style.dash.empty()) return pen;
    QList<qreal> pattern;
    // Qt counts dashes in pen widths and in pairs of dash and gap. At width 2 a single dash of 6
    // becomes 3, then 3 and 3. The copy keeps the list from being appended to itself while it
    // grows.
    for (double length : style.dash)
        pattern.append(length / style.width);
    if (pattern.size() % 2) pattern.append(QList<qreal>(pattern));
    pen.setDashPattern(pattern);
    pen.setDashOffset(style.dashPhase / style.width);
    return pen;
}

Hash& Hash::add(const Color& color) {
    // Takes in both schemes' colours, so the hash doesn't tell which one is shown. Where that
    // matters, the scheme is added separately, as `MovingMeshElement` does.
    for (auto& c : {color.light, color.dark})
        for (float part : {c.red, c.green, c.blue, c.alpha})
            add(double(part));
    return *this;
}

Hash& Hash::add(const Paint& paint) {
    // The kind goes first, so that two kinds of gradient with the same numbers differ.
    add(std::uint64_t(paint.value().index()));
    auto addPoint = [&](UnitPoint p) { add(p.x).add(p.y); };
    auto addStops = [&](const Gradient& gradient) {
        for (auto& stop : gradient.stops)
            add(stop.color).add(stop.location);
    };
    if (auto* color = std::get_if<Color>(&paint.value())) {
        add(*color);
    } else if (auto* linear = std::get_if<LinearGradient>(&paint.value())) {
        addStops(linear->gradient);
        addPoint(linear->start);
        addPoint(linear->end);
    } else if (auto* radial = std::get_if<RadialGradient>(&paint.value())) {
        addStops(radial->gradient);
        addPoint(radial->center);
        add(radial->startRadius).add(radial->endRadius);
    } else if (auto* angular = std::get_if<AngularGradient>(&paint.value())) {
        addStops(angular->gradient);
        addPoint(angular->center);
        add(angular->startAngle).add(angular->endAngle);
    }
    return *this;
}

Hash& Hash::add(const ShapePath& path) {
    for (auto& s : path.segments()) {
        add(std::uint64_t(s.kind)).add(s.end);
        // Other kinds leave their control points empty, so only a curve's say anything.
        if (s.kind == ShapePath::Segment::Kind::curve) add(s.control1).add(s.control2);
    }
    return *this;
}

} // namespace mac
