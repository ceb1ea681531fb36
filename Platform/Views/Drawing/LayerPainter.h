#pragma once

#include <memory>

#include <QImage>
#include <QPainterPath>

#include "Canvas.h"

namespace mac {

/// Paints the items that touch the painter's clip, in the list's coordinates.
void paintList(QPainter& painter, const DisplayList& list);
void paintClipped(QPainter& painter, const DisplayList& list, const QPainterPath& outline);
/// Scales down in steps, so that small pictures of large photos don't flicker.
void drawSmooth(QPainter& painter, const QImage& image, const QRectF& into, double cornerRadius);
QImage blurred(const QImage& image, double radius);

/// Paints a list as one: faded, with its shadow.
struct LayerPainter {
    std::shared_ptr<const DisplayList> list;
    std::uint64_t hash;
    Rect content;
    LayerEffects effects;
    RGBA shadow;

    void paint(QPainter& painter) const;

private:
    void paintShadow(QPainter& painter) const;
};

} // namespace mac
