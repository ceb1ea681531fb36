/*
 * Keeps a costly drawing as a picture between paints. KeptDrawingElement::paint() compares a hash
 * of version, size and colour scheme with the remembered Kept and runs the drawing function only
 * if they differ; the recorded list then waits in Kept. Kept::paint() turns that list into pixels
 * when they are first needed or when the painter's transform or the covered pixels have changed,
 * and otherwise just copies the image. What the function draws from must therefore be reflected in
 * the version.
 */
#include "KeptDrawing.h"

#include <QPainter>

#include "Describe.h"
#include "LayerPainter.h"
#include "PainterTools.h"

namespace mac {

namespace {

using Draw = std::function<void(Canvas&, Size)>;

/// The picture, and what it shows.
struct Kept {
    std::uint64_t hash = 0;
    DisplayList list;
    QTransform transform;
    QRect pixels;
    QImage image;
    bool isPainted = false;

    void paint(QPainter& painter, const Rect& bounds) {
        auto place = painter.transform();
        auto area = place.mapRect(toQt(bounds)).toAlignedRect();
        if (!isPainted || transform != place || pixels != area) render(place, area);
        // The image is already in device pixels, so it is drawn without any transform.
        painter.setTransform({});
        painter.drawImage(area.topLeft(), image);
        painter.setTransform(place);
    }

private:
    void render(const QTransform& place, const QRect& area) {
        transform = place;
        if (image.isNull() || pixels.size() != area.size())
            image = QImage(area.size(), QImage::Format_ARGB32_Premultiplied);
        pixels = area;
        if (image.isNull()) return;
        image.fill(Qt::transparent);
        QPainter inner(&image);
        inner.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform | QPainter::TextAntialiasing);
        // Shifts the area's corner to the image's origin: what would land at (40, 20) on the
        // painter lands at (0, 0) here if the area begins there.
        inner.setTransform(place * QTransform::fromTranslate(-area.x(), -area.y()));
        paintList(inner, list);
        isPainted = true;
    }
};

struct KeptDrawingElement final : Element {
    std::uint64_t version;
    Draw draw;
    // The outer pointer is the remembered slot, the inner one its present content. Replacing the
    // content through the slot lets later elements with the same slot find it.
    std::shared_ptr<std::shared_ptr<Kept>> memory;
    KeptDrawingElement(std::uint64_t number, Draw given, std::shared_ptr<std::shared_ptr<Kept>> place) :
        version(number), draw(std::move(given)), memory(std::move(place)) {}

    Size sizeThatFits(const Proposal& proposal) override {
        return {proposal.width.value_or(10), proposal.height.value_or(10)};
    }
    void paint(Canvas& canvas) const override {
        auto size = frame().size();
        auto hash = Hash().add(version).add(size.width).add(size.height).add(std::uint64_t(canvas.scheme)).value();
        auto& kept = *memory;
        if (!kept || kept->hash != hash) {
            Canvas inner(canvas.scheme);
            draw(inner, size);
            auto next = std::make_shared<Kept>(hash, inner.finish().content);
            // Its memory is there already, and making room for a new one takes as long as painting.
            if (kept) std::tie(next->image, next->pixels) = std::tuple(std::exchange(kept->image, {}), kept->pixels);
            // An item recorded earlier may still hold the old Kept, whose image is gone now. This
            // makes it render again from its own list.
            if (kept) kept->isPainted = false;
            kept = next;
        }
        // Captures the inner pointer by value, so the item keeps its list and image alive even
        // after the slot has moved on.
        canvas.add(hash, bounds(), [kept, area = bounds()](QPainter& painter) { kept->paint(painter, area); });
    }
    bool isHit(Point point) const override { return bounds().contains(point); }
};

} // namespace

KeptDrawing::KeptDrawing(std::uint64_t version, Draw draw) :
    View(describe([version, draw = std::move(draw)](Context& context) {
        return std::make_unique<KeptDrawingElement>(version, draw, context.remember<std::shared_ptr<Kept>>());
    })) {}

} // namespace mac
