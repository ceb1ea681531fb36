/*
 * Draws a soft shadow with the pane itself cut out, from a small cached picture whose nine parts
 * are laid out to the size needed. shadowAround() puts an item on the canvas; when that item is
 * painted, GlassShadow::paint() looks up a picture of the smallest pane with the same corners, has
 * picture() make it if there is none, and places its parts with two Spans. The cache is shared by
 * all these shadows, so its key must hold everything that picture() depends on.
 */
#include <cmath>

#include <QCache>
#include <QPainter>

#include "Drawing.h"
#include "Glass.h"
#include "LayerPainter.h"
#include "PainterTools.h"

namespace mac {

namespace {

/// Shadows of panes with the same corners differ only in how long their edges are, so one small picture serves them
/// all: its corners are drawn as they are and its middle lines as often as needed.
struct GlassShadow {
    double cornerRadius = 0;
    Color color;
    double radius = 0;
    Point offset;

    // Room on each side of the pane: with radius 10 and offset (0, 4) it is 34. The larger offset
    // counts for all sides, which keeps the picture symmetric around the pane.
    double reach() const { return std::ceil(3 * radius + std::max(std::abs(offset.x), std::abs(offset.y))); }
    /// Farther than this from a corner, the shadow of an edge no longer changes.
    double cornerLength() const { return std::ceil(1.3 * cornerRadius + 3 * radius); }
    std::uint64_t hash() const { return Hash().add(cornerRadius).add(color).add(radius).add(offset).value(); }

    void paint(QPainter& painter, Size size, ColorScheme scheme) const;

private:
    QImage picture(Size size, double scale, ColorScheme scheme) const;
};

QImage GlassShadow::picture(Size size, double scale, ColorScheme scheme) const {
    constexpr auto format = QImage::Format_ARGB32_Premultiplied;
    constexpr auto hints = QPainter::Antialiasing | QPainter::SmoothPixmapTransform;
    double margin = reach();
    QSizeF whole(size.width + 2 * margin, size.height + 2 * margin);
    QPainterPath pane = toQt(ShapePath::roundedRect({margin, margin, size.width, size.height}, cornerRadius));

    // Soft things need few pixels.
    double coarse = std::min(scale, 4 / std::max(radius, 0.5));
    // The extra pixel makes up for rounding, which could otherwise cut off the far edges.
    QImage soft((whole * coarse).toSize() + QSize(1, 1), format);
    soft.fill(Qt::transparent);
    QPainter blurry(&soft);
    blurry.setRenderHints(hints);
    blurry.scale(coarse, coarse);
    blurry.fillPath(pane.translated(toQt(offset)), toQt(color.in(scheme)));
    blurry.end();
    soft = blurred(soft, radius * coarse);

    QImage result((whole * scale).toSize(), format);
    result.fill(Qt::transparent);
    QPainter painter(&result);
    painter.setRenderHints(hints);
    painter.scale(scale, scale);
    // Sized from the soft picture's real pixels, not from `whole`, so that the rounding and the
    // extra pixel do not stretch the shadow.
    painter.drawImage(QRectF(0, 0, soft.width() / coarse, soft.height() / coarse), soft);
    // Erases what lies beneath the pane. This happens at full resolution after blurring, so the
    // inner edge stays sharp.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationOut);
    painter.fillPath(pane, Qt::black);
    return result;
}

/// From where to where the parts before, in and after the middle run, in the picture and on the screen.
struct Spans {
    // A source of 101 pixels and a target of 301 give from 0, 50, 51, 101 and to 0, 50, 251, 301:
    // both ends keep their size and the single middle pixel is stretched over 201.
    int from[4], to[4];
    Spans(int source, int target) : from{0, source / 2, source / 2 + 1, source}, to{0, source / 2, 0, target} {
        to[2] = target - (from[3] - from[2]);
    }
};

void GlassShadow::paint(QPainter& painter, Size size, ColorScheme scheme) const {
    QTransform toDevice = painter.deviceTransform();
    // While it is being scaled, one picture does for all steps.
    double scale = std::max(1.0, std::round(toDevice.m11() * 4) / 4);
    // Two corners and one unit between them. Corner radius 10 and shadow radius 10 make 43 for a
    // corner, so panes longer than 87 share a picture.
    double longest = 2 * cornerLength() + 1;
    Size least{std::min(size.width, longest), std::min(size.height, longest)};
    static QCache<std::uint64_t, QImage> cache(16'000'000);
    auto key = Hash().add(hash()).add(least.width).add(least.height).add(scale).add(std::uint64_t(scheme)).value();
    // A copy that shares the pixels, so it stays valid even if the cache drops its own object.
    QImage known;
    if (QImage* found = cache.object(key)) known = *found;
    if (known.isNull()) {
        known = picture(least, scale, scheme);
        cache.insert(key, new QImage(known), known.sizeInBytes());
    }

    double margin = reach();
    QSize target = (QSizeF(size.width + 2 * margin, size.height + 2 * margin) * scale).toSize();
    // Never less than the picture, or rounding could make the middle span negative.
    Spans across(known.width(), std::max(target.width(), known.width()));
    Spans down(known.height(), std::max(target.height(), known.height()));
    painter.save();
    if (toDevice.type() <= QTransform::TxScale && std::abs(toDevice.m11() - scale) < 1e-6) {
        // Pixel for pixel.
        QPoint corner = toDevice.map(QPointF(-margin, -margin)).toPoint();
        // The inverse cancels the painter's scale, which leaves a plain shift to a whole device
        // pixel.
        painter.setWorldTransform(QTransform::fromTranslate(corner.x(), corner.y()) * toDevice.inverted() *
                                  painter.worldTransform());
        painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
    } else {
        painter.translate(-margin, -margin);
        painter.scale(1 / scale, 1 / scale);
    }
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            // A QRect made from two points includes the second one, hence the -1.
            QRect source(QPoint(across.from[column], down.from[row]),
                         QPoint(across.from[column + 1] - 1, down.from[row + 1] - 1));
            QRect part(QPoint(across.to[column], down.to[row]),
                       QPoint(across.to[column + 1] - 1, down.to[row + 1] - 1));
            // The middle of a pane higher than two margins was erased in picture(), so stretching
            // it would cost time and show nothing.
            bool isEmptyMiddle = row == 1 && column == 1 && known.height() > 4 * margin * scale;
            if (!source.isEmpty() && !part.isEmpty() && !isEmptyMiddle) painter.drawImage(part, known, source);
        }
    painter.restore();
}

} // namespace

View shadowAround(double cornerRadius, Color color, double radius, double x, double y) {
    GlassShadow shadow{cornerRadius, color, radius, {x, y}};
    return View(Drawing([=](Canvas& canvas, Size size) {
               Rect bounds = Rect{0, 0, size.width, size.height}.inset(-shadow.reach());
               auto hash = Hash().add(shadow.hash()).add(bounds).add(std::uint64_t(canvas.scheme)).value();
               canvas.add(hash, bounds, [shadow, size, scheme = canvas.scheme](QPainter& painter) {
                   shadow.paint(painter, size, scheme);
               });
           }))
        .hitTesting(false);
}

} // namespace mac
