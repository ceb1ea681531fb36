/*
 * Keeps the window's content as an image and puts it together with what moves beneath it. Resizing
 * and noted changes gather an outdated region; painting first redraws that region of the image,
 * then lays down the background, the list below, the live layers and the image on top.
 */
#include "WindowPicture.h"

#include <cmath>

#include <QPainter>
#include <QSemaphore>
#include <QThreadPool>

#include "EnvironmentKeys.h"
#include "LayerPainter.h"
#include "PainterTools.h"
#include "ViewTree.h"

namespace mac {

void paintInOneThread(const std::function<void()>& paint) {
    auto* threads = QThreadPool::globalInstance();
    // Already on a pool thread, it paints directly: waiting there for another one could last
    // forever when all are taken.
    if (threads->contains(QThread::currentThread())) return paint();
    QSemaphore end;
    threads->start([&] {
        paint();
        end.release();
    });
    end.acquire();
}

void WindowPicture::resize(QSize points, double scale) {
    if (size_ == points && scale_ == scale) return;
    size_ = points;
    scale_ = scale;
    outdated_ = QRect({}, size_);
}

// Rounded outwards and widened by a point: 10.4 to 19.6 becomes 9 to 21.
void WindowPicture::noteChange(const Rect& area) { outdated_ += toQt(area).toAlignedRect().adjusted(-1, -1, 1, 1); }

static void prepare(QPainter& painter) {
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform | QPainter::TextAntialiasing);
}

void WindowPicture::refreshContent(const ViewTree& tree) {
    QSize pixels(int(std::ceil(size_.width() * scale_)), int(std::ceil(size_.height() * scale_)));
    // A new image has undefined pixels. That is harmless because resize() has marked the whole
    // area outdated, so all of it is cleared below.
    if (content_.size() != pixels) content_ = QImage(pixels, QImage::Format_ARGB32_Premultiplied);
    if (outdated_.isEmpty()) return;
    QPainter painter(&content_);
    prepare(painter);
    painter.scale(scale_, scale_);
    for (const QRect& area : outdated_& QRect({}, size_)) {
        painter.setClipRect(area);
        // Replaces the old pixels; blending transparency over them would change nothing.
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        painter.fillRect(area, Qt::transparent);
        painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
        paintList(painter, tree.drawing().content);
    }
    outdated_ = {};
}

void WindowPicture::paint(QImage& surface, QPoint origin, const QRegion& part, const ViewTree& tree, double liveTime) {
    refreshContent(tree);
    QPainter painter(&surface);
    prepare(painter);
    bool isDark = tree.environment()[env::colorScheme] == ColorScheme::dark;
    auto& drawing = tree.drawing();
    QTransform toPixels =
        QTransform::fromScale(scale_, scale_) * QTransform::fromTranslate(origin.x() * scale_, origin.y() * scale_);
    for (const QRect& area : part) {
        painter.setTransform(toPixels);
        painter.setClipRect(area);
        painter.fillRect(area, isDark ? QColor(30, 30, 30) : QColor(236, 236, 236));
        paintList(painter, drawing.below);
        for (auto& layer : drawing.live) {
            painter.setOpacity(layer.opacity);
            layer.draw(painter, layer.bounds, liveTime);
        }
        // The last layer's opacity would otherwise fade the content and the next area's
        // background.
        painter.setOpacity(1);
        // Pixel for pixel, which is many times faster than any scaling.
        painter.setTransform({});
        painter.drawImage(QPointF(origin) * scale_, content_);
    }
}

} // namespace mac
