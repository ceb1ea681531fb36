#pragma once

#include <functional>

#include <QImage>
#include <QRegion>

#include "Geometry.h"

namespace mac {

class ViewTree;

/// The pixels of a window. What lies above something that moves by itself is kept as a picture, so that a moving
/// backdrop costs no painting of the content.
class WindowPicture {
public:
    /// Pixels per point.
    void resize(QSize points, double scale);
    /// This part of the content looks different now.
    void noteChange(const Rect& area);
    void noteChange(const QRegion& area) { outdated_ += area; }

    /// Paints a part, given in points, onto pixels on which the content begins at `origin`. Moving layers are painted
    /// as they are at `liveTime`.
    void paint(QImage& surface, QPoint origin, const QRegion& part, const ViewTree& tree, double liveTime);

private:
    void refreshContent(const ViewTree& tree);

    QSize size_;
    double scale_ = 1;
    QImage content_;
    QRegion outdated_;
};

/// Runs painting in one of the painter's own threads and waits for it. Elsewhere the painter spreads even small fills
/// over all of them, and waking them up costs several times more than the painting itself.
void paintInOneThread(const std::function<void()>& paint);

} // namespace mac
