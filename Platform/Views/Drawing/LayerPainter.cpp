/*
 * Paints display lists, directly or by way of pictures where a group must be treated as a whole.
 * LayerPainter::paint() picks the cheapest way that gives the right result: straight onto the
 * painter, with the painter's opacity, or through an Offscreen that is then brightened and faded.
 * Rounded clips go through an Offscreen, too. Shadows are silhouettes of the list, blurred and
 * kept in a cache under the content's hash. Images made here hold premultiplied colour, on which
 * blurring and brightening rely.
 */
#include "LayerPainter.h"

#include <cmath>

#include <QCache>
#include <QPainter>

#include "PainterTools.h"

namespace mac {

static constexpr auto format = QImage::Format_ARGB32_Premultiplied;

static void prepare(QPainter& painter) {
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform | QPainter::TextAntialiasing);
}

// Item bounds are compared in the list's coordinates, before the item's own transform is applied,
// so they must already include it. Each item gets a fresh transform; other painter state that an
// item changes stays changed for the next one.
void paintList(QPainter& painter, const DisplayList& list) {
    QTransform outer = painter.transform();
    QRectF visible = painter.hasClipping() ? painter.clipBoundingRect() : QRectF(-1e6, -1e6, 2e6, 2e6);
    for (auto& item : list) {
        if (!visible.intersects(toQt(item.bounds))) continue;
        painter.setTransform(toQt(item.transform) * outer);
        item.draw(painter);
    }
    painter.setTransform(outer);
}

/// Paints a list on pixels of its own that lie exactly on the painter's, so that nothing gets blurry.
struct Offscreen {
    QRect pixels;
    QImage image;

    template <class Draw>
    Offscreen(QPainter& painter, const Rect& bounds, Draw draw) {
        QRectF area = painter.transform().mapRect(toQt(bounds));
        // The clip is given in the painter's coordinates and has to be mapped to device pixels
        // first.
        if (painter.hasClipping()) area &= painter.transform().mapRect(painter.clipBoundingRect());
        QRect device(0, 0, painter.device()->width(), painter.device()->height());
        // The extra pixel on each side holds antialiased edges. If nothing is left on the device,
        // the image stays null and nothing is drawn.
        pixels = area.toAlignedRect().adjusted(-1, -1, 1, 1) & device;
        if (pixels.isEmpty()) return;
        image = QImage(pixels.size(), format);
        image.fill(Qt::transparent);
        QPainter inner(&image);
        prepare(inner);
        inner.setTransform(painter.transform() * QTransform::fromTranslate(-pixels.x(), -pixels.y()));
        // Set after the transform, since the rectangle is in the list's coordinates. It also lets
        // paintList() skip items outside.
        inner.setClipRect(toQt(bounds).adjusted(-1, -1, 1, 1));
        draw(inner);
    }

    void paint(QPainter& painter) const {
        if (image.isNull()) return;
        QTransform before = painter.transform();
        painter.setTransform({});
        painter.drawImage(pixels.topLeft(), image);
        painter.setTransform(before);
    }
};

void paintClipped(QPainter& painter, const DisplayList& list, const QPainterPath& outline) {
    // A rectangle's path has five elements, a move and four lines. Any curve leads to the slower
    // way below.
    bool isPlain = outline.elementCount() == 5 && outline.boundingRect() == outline.controlPointRect();
    for (int i = 0; isPlain && i < outline.elementCount(); ++i)
        isPlain = !outline.elementAt(i).isCurveTo();
    if (isPlain) {
        painter.save();
        painter.setClipRect(outline.boundingRect(), Qt::IntersectClip);
        paintList(painter, list);
        painter.restore();
        return;
    }
    // A clip along a curve would have steps; cutting the finished picture has none.
    Offscreen layer(painter, fromQt(outline.boundingRect()), [&](QPainter& inner) {
        paintList(inner, list);
        QPainterPath all;
        all.addRect(outline.boundingRect().adjusted(-2, -2, 2, 2));
        // Erases everything around the outline, with soft edges from antialiasing. The surrounding
        // rectangle is 2 larger on each side, so that it covers the rim of the inner clip.
        inner.setCompositionMode(QPainter::CompositionMode_DestinationOut);
        inner.fillPath(all.subtracted(outline), Qt::black);
    });
    layer.paint(painter);
}

void drawSmooth(QPainter& painter, const QImage& image, const QRectF& into, double cornerRadius) {
    QRectF device = painter.transform().mapRect(into);
    QImage scaled = image;
    // Smooth drawing samples just a few neighbouring pixels and would skip others when shrinking a
    // lot. A picture 600 pixels wide shown on 200 is therefore reduced first, as 600 exceeds 300.
    if (image.width() > device.width() * 1.5 && device.width() >= 1)
        scaled =
            image.scaled(device.size().toSize().expandedTo({1, 1}), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    if (cornerRadius <= 0) return painter.drawImage(into, scaled);
    QBrush brush(scaled);
    // Maps the brush's pixels onto the target: 200 pixels over a width of 100 are scaled by 0.5,
    // then moved to its corner.
    brush.setTransform(QTransform::fromScale(into.width() / scaled.width(), into.height() / scaled.height()) *
                       QTransform::fromTranslate(into.x(), into.y()));
    painter.fillPath(toQt(ShapePath::roundedRect(fromQt(into), cornerRadius)), brush);
}

/// One pass of a box filter over rows; the result is turned, so that a second call does the columns.
static QImage boxBlurTurned(const QImage& source, int reach) {
    int width = source.width(), height = source.height(), size = 2 * reach + 1;
    QImage result(height, width, format);
    std::vector<const std::uint32_t*> rows(height);
    auto* target = reinterpret_cast<std::uint32_t*>(result.bits());
    qsizetype stride = result.bytesPerLine() / 4;
    for (int y = 0; y < height; ++y) {
        auto* row = reinterpret_cast<const std::uint32_t*>(source.constScanLine(y));
        std::uint32_t sum[4] = {};
        // Pixels outside the row count as transparent, so edges fade out. A sign of -1 wraps
        // around as unsigned, but the sum comes out right because it never really falls below
        // zero.
        auto add = [&](int x, int sign) {
            if (x < 0 || x >= width) return;
            for (int c = 0; c < 4; ++c)
                sum[c] += std::uint32_t(sign) * ((row[x] >> (8 * c)) & 255);
        };
        for (int x = -reach; x < reach; ++x)
            add(x, 1);
        // The window slides by one pixel at a time, so the cost does not grow with the reach. With
        // reach 1, a row of 0, 90, 0 becomes 30, 30, 30.
        for (int x = 0; x < width; ++x) {
            add(x + reach, 1);
            std::uint32_t pixel = 0;
            for (int c = 0; c < 4; ++c)
                pixel |= (sum[c] / std::uint32_t(size)) << (8 * c);
            target[x * stride + y] = pixel;
            add(x - reach, -1);
        }
    }
    return result;
}

QImage blurred(const QImage& image, double radius) {
    // Three boxes come close to the bell curve of this radius.
    int reach = std::max(1, int(std::lround((std::sqrt(4 * radius * radius + 1) - 1) / 2)));
    QImage result = image;
    // The inner call blurs rows and turns the image, the outer one blurs the former columns and
    // turns it back.
    for (int pass = 0; pass < 3; ++pass)
        result = boxBlurTurned(boxBlurTurned(result, reach), reach);
    return result;
}

void LayerPainter::paintShadow(QPainter& painter) const {
    // Soft things need few pixels. The picture is remembered: blurring is the dearest thing on a screen.
    double radius = effects.shadowRadius, scale = std::min(2.0, 4 / std::max(radius, 0.5));
    Rect area = content.inset(-radius * 3 - 2);
    static QCache<std::uint64_t, QImage> cache(24'000'000);
    // The offset is left out because it merely decides where the finished picture goes; a moving
    // shadow needs no new blur.
    auto key = Hash().add(hash).add(radius).add(Color(shadow)).value();
    QImage* picture = cache.object(key);
    if (!picture) {
        QImage image(int(std::ceil(area.width * scale)), int(std::ceil(area.height * scale)), format);
        if (image.isNull()) return;
        image.fill(Qt::transparent);
        QPainter inner(&image);
        prepare(inner);
        inner.scale(scale, scale);
        inner.translate(-area.x, -area.y);
        paintList(inner, *list);
        inner.setTransform({});
        // Keeps the opacity of what was drawn and replaces its colours by the shadow's. The
        // transform is reset before so that the rectangle covers every pixel.
        inner.setCompositionMode(QPainter::CompositionMode_SourceIn);
        inner.fillRect(image.rect(), toQt(shadow));
        inner.end();
        if (radius > 0) image = blurred(image, radius * scale);
        picture = new QImage(std::move(image));
        auto cost = picture->sizeInBytes();
        // The cache owns the picture from the insertion on and may delete it at once if it is too
        // large. This copy shares the pixels and outlives that.
        QImage kept = *picture;
        cache.insert(key, picture, cost);
        painter.drawImage(QRectF(area.x + effects.shadowOffset.x, area.y + effects.shadowOffset.y, kept.width() / scale,
                                 kept.height() / scale),
                          kept);
        return;
    }
    painter.drawImage(QRectF(area.x + effects.shadowOffset.x, area.y + effects.shadowOffset.y, picture->width() / scale,
                             picture->height() / scale),
                      *picture);
}

static void brighten(QImage& image, double brightness) {
    // Negative brightness darkens. With 0.25 this is 64, and a pixel of alpha 128 gets 32 added to
    // each colour. A premultiplied colour must not exceed its alpha, hence the upper limit.
    int add = int(std::lround(brightness * 256));
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x) {
            int alpha = qAlpha(row[x]);
            if (alpha == 0) continue;
            int parts[3] = {qRed(row[x]), qGreen(row[x]), qBlue(row[x])};
            for (int& part : parts)
                part = std::clamp(part + add * alpha / 256, 0, alpha);
            row[x] = qRgba(parts[0], parts[1], parts[2], alpha);
        }
    }
}

void LayerPainter::paint(QPainter& painter) const {
    bool isPlain = effects.brightness == 0;
    if (effects.opacity >= 1 && isPlain) {
        if (shadow.alpha > 0) paintShadow(painter);
        return paintList(painter, *list);
    }
    // A single item cannot show through another one of its group, so the painter's opacity does
    // without an offscreen picture.
    if (isPlain && shadow.alpha <= 0 && list->size() == 1) {
        painter.save();
        painter.setOpacity(painter.opacity() * effects.opacity);
        paintList(painter, *list);
        return painter.restore();
    }
    Rect area = content;
    // The offscreen picture must have room for the shadow where it ends up, including the blur
    // around it.
    if (shadow.alpha > 0) area = area.united(content.moved(effects.shadowOffset).inset(-effects.shadowRadius * 3));
    Offscreen layer(painter, area, [&](QPainter& inner) {
        if (shadow.alpha > 0) paintShadow(inner);
        paintList(inner, *list);
    });
    if (layer.image.isNull()) return;
    // The shadow is already part of the picture, so it is brightened and faded along with the
    // content.
    if (effects.brightness != 0) brighten(layer.image, effects.brightness);
    painter.save();
    painter.setOpacity(painter.opacity() * effects.opacity);
    layer.paint(painter);
    painter.restore();
}

} // namespace mac
