/*
 * Converts small values to Qt's and back in place, declares the larger conversions, and offers a
 * hash that is built up by chained calls to `add`.
 */
#pragma once

// Between this layer's values and Qt's. Only source files include it.
#include <QBrush>
#include <QPainterPath>
#include <QPen>
#include <QTransform>

#include "Canvas.h"
#include "Color.h"
#include "ShapePath.h"

namespace mac {

inline QPointF toQt(Point p) { return {p.x, p.y}; }
inline QRectF toQt(const Rect& r) { return {r.x, r.y, r.width, r.height}; }
inline Rect fromQt(const QRectF& r) { return {r.x(), r.y(), r.width(), r.height()}; }
inline Point fromQt(const QPointF& p) { return {p.x(), p.y()}; }
inline QTransform toQt(const Transform& t) { return {t.a, t.b, t.c, t.d, t.x, t.y}; }
// `fromRgbF` expects parts from 0 to 1, so others are clamped.
inline QColor toQt(const RGBA& c) {
    auto part = [](float v) { return std::clamp(v, 0.0f, 1.0f); };
    return QColor::fromRgbF(part(c.red), part(c.green), part(c.blue), part(c.alpha));
}
QPainterPath toQt(const ShapePath& path);
QBrush toQt(const Paint& paint, const Rect& area, ColorScheme scheme);
QPen toQt(const StrokeStyle& style, const QBrush& brush);

/// A hash of plain values.
class Hash {
public:
    // The old value goes into each step, so the order of calls counts. A plain int would suit this
    // and the overload for doubles equally well, so callers cast.
    Hash& add(std::uint64_t value) {
        value_ = (value_ ^ value) * 0x9FB21C651E98DF25u;
        value_ ^= value_ >> 29;
        return *this;
    }
    // Takes the bits and not the number: 0.0 and -0.0 are equal but hash differently.
    Hash& add(double value) { return add(std::bit_cast<std::uint64_t>(value)); }
    Hash& add(Point p) { return add(p.x).add(p.y); }
    Hash& add(const Rect& r) { return add(r.x).add(r.y).add(r.width).add(r.height); }
    Hash& add(const Color& color);
    Hash& add(const Paint& paint);
    Hash& add(const ShapePath& path);
    std::uint64_t value() const { return value_; }

private:
    std::uint64_t value_ = 0x2545F4914F6CDD1Du;
};

} // namespace mac
