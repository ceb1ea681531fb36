/*
 * Records drawing as lists of items, each with a hash, bounds, a transform and a closure that
 * paints it later. Drawing methods work out hash and bounds and hand both to `add`, which applies
 * the current transform. Clips and layers open a nested list with `begin`; their end method closes
 * it and adds the whole as one item to the list around it. Live layers at the top level are kept
 * apart, and what was recorded before them moves beneath. `finish` moves the results out, so it
 * has to be the last call.
 */
#include "Canvas.h"

#include <cmath>
#include <numbers>

#include <QPainter>

#include "Image.h"
#include "LayerPainter.h"
#include "PainterTools.h"
#include "TextBlock.h"

namespace mac {

// A positive angle turns the x axis towards the y axis: 90 degrees takes (1, 0) to (0, 1), which
// is clockwise where y points down.
Transform Transform::rotation(double degrees) {
    double angle = degrees * std::numbers::pi / 180, s = std::sin(angle), c = std::cos(angle);
    return {c, s, -s, c, 0, 0};
}

// Applies this transform first and `n` second. The order matters: doubling and then moving by 3
// takes 1 to 5, the other way round to 8.
Transform Transform::then(const Transform& n) const {
    return {a * n.a + b * n.c, a * n.b + b * n.d,       c * n.a + d * n.c,
            c * n.b + d * n.d, x * n.a + y * n.c + n.x, x * n.b + y * n.d + n.y};
}

// Moves the centre to the origin, applies the transform and moves back. Half a turn about (5, 5)
// takes (6, 5) over (1, 0) and (-1, 0) to (4, 5).
Transform Transform::about(Point center) const {
    return translation({-center.x, -center.y}).then(*this).then(translation(center));
}

Transform Transform::inverted() const {
    double determinant = a * d - b * c;
    // A transform that flattens everything has no inverse; the default one stands in and avoids a
    // division by zero.
    if (determinant == 0) return {};
    Transform r{d / determinant, -b / determinant, -c / determinant, a / determinant, 0, 0};
    // The offset has to be taken back through the inverted part: for doubling and then moving by 6
    // it is -3, so 8 goes to 4 - 3 = 1.
    r.x = -(x * r.a + y * r.c);
    r.y = -(x * r.b + y * r.d);
    return r;
}

Rect Transform::apply(const Rect& r) const {
    // Without turning, skewing or mirroring the sides stay parallel and in order. Otherwise the
    // answer is the upright box around the four moved corners, which may be larger than the shape:
    // a unit square turned by 45 degrees needs about 1.41 each way.
    if (b == 0 && c == 0 && a > 0 && d > 0) return {r.x * a + x, r.y * d + y, r.width * a, r.height * d};
    Point corners[] = {apply(Point{r.x, r.y}), apply(Point{r.right(), r.y}), apply(Point{r.x, r.bottom()}),
                       apply(Point{r.right(), r.bottom()})};
    Point low = corners[0], high = corners[0];
    for (auto& p : corners) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The way into the current list for all items; those with empty bounds are dropped. The closure
// keeps its own coordinates and the transform is stored beside it, while the bounds are already
// moved into those of the list.
void Canvas::add(std::uint64_t hash, const Rect& bounds, std::function<void(QPainter&)> draw) {
    if (bounds.isEmpty()) return;
    auto& t = transform_;
    // The same shape under another transform has to give another hash, or the two would pass for
    // the same picture.
    hash = Hash().add(hash).add(t.a).add(t.b).add(t.c).add(t.d).add(t.x).add(t.y).value();
    lists_.back().push_back({hash, t.apply(bounds), t, std::move(draw)});
}

// Just a plain colour can be judged here; other kinds of paint count as visible.
static bool isInvisible(const Paint& paint, ColorScheme scheme) {
    auto* color = std::get_if<Color>(&paint.value());
    return color && color->in(scheme).alpha <= 0;
}

void Canvas::fill(const ShapePath& path, const Paint& paint, std::optional<Rect> area) {
    if (path.isEmpty() || isInvisible(paint, scheme)) return;
    QPainterPath outline = toQt(path);
    // The box of the control points surely holds the curve and is cheaper to find than the exact
    // one, though it may be larger.
    Rect bounds = fromQt(outline.controlPointRect());
    Rect span = area.value_or(bounds);
    // The leading number differs for each kind of item, so a fill and a stroke of the same path
    // don't share a hash. The scheme goes in because the brush is resolved for it now.
    auto hash = Hash().add(std::uint64_t(1)).add(path).add(paint).add(span).add(std::uint64_t(scheme)).value();
    add(hash, bounds,
        [outline, brush = toQt(paint, span, scheme)](QPainter& painter) { painter.fillPath(outline, brush); });
}

void Canvas::stroke(const ShapePath& path, const Paint& paint, const StrokeStyle& style, std::optional<Rect> area) {
    if (path.isEmpty() || style.width <= 0 || isInvisible(paint, scheme)) return;
    QPainterPath outline = toQt(path);
    Rect bounds = fromQt(outline.controlPointRect());
    Rect span = area.value_or(bounds);
    Hash hash;
    hash.add(std::uint64_t(2)).add(path).add(paint).add(span).add(style.width).add(std::uint64_t(scheme));
    hash.add(std::uint64_t(style.cap) * 4 + std::uint64_t(style.join)).add(style.dashPhase);
    for (double length : style.dash)
        hash.add(length);
    // How far the line may reach beyond the path. Half the width covers straight edges; corners
    // and caps need more, and pointed corners most: a width of 4 gives 6 for them and 4 for the
    // others.
    double reach = style.join == StrokeStyle::Join::miter ? style.width * 1.5 : style.width;
    add(hash.value(), bounds.inset(-reach), [outline, pen = toQt(style, toQt(paint, span, scheme))](QPainter& painter) {
        painter.strokePath(outline, pen);
    });
}

void Canvas::text(const std::string& text, Font font, const Paint& paint, Point at, UnitPoint anchor) {
    auto block = TextBlock::make({.runs = {{.text = text}}, .font = font});
    // The anchor tells which part of the text lies on the point: a block of 100 by 20 at (50, 50)
    // with the anchor (0.5, 0.5) starts at (0, 40).
    Point corner{at.x - anchor.x * block->size.width, at.y - anchor.y * block->size.height};
    this->text(std::move(block), paint, corner);
}

void Canvas::text(std::shared_ptr<const TextBlock> block, const Paint& paint, Point at) {
    Rect area{at.x, at.y, block->size.width, block->size.height};
    auto hash = Hash().add(std::uint64_t(3)).add(block->hash).add(paint).add(at).add(std::uint64_t(scheme)).value();
    // Glyphs may reach a little over their line.
    add(hash, area.inset(-4), [block, at, scheme = scheme, brush = toQt(paint, area, scheme)](QPainter& painter) {
        // Letters stand on whole pixels, or they look smeared.
        QTransform t = painter.transform();
        QPointF origin = toQt(at);
        // Rounds the height on the device and calculates back: with scale 2, offset 1 and y 10.3,
        // 21.6 becomes 22 and y 10.5. Turned text is left alone, as its lines don't run along rows
        // of pixels.
        if (t.type() <= QTransform::TxScale && t.m22() != 0)
            origin.setY((std::round(origin.y() * t.m22() + t.dy()) - t.dy()) / t.m22());
        for (auto& piece : block->pieces) {
            // A piece with a colour of its own keeps it; the paint is for the others.
            QBrush ink = piece.color ? QBrush(toQt(piece.color->in(scheme))) : brush;
            painter.setPen(QPen(ink, 1));
            painter.drawGlyphRun(origin, piece.glyphs);
        }
    });
}

void Canvas::image(const Picture& picture, const Rect& into, double opacity, double cornerRadius) {
    if (picture.isNothing() || into.isEmpty()) return;
    auto hash = Hash()
                    .add(std::uint64_t(4))
                    .add(std::uint64_t(picture.image().cacheKey()))
                    .add(into)
                    .add(opacity)
                    .add(cornerRadius);
    add(hash.value(), into, [picture, into, opacity, cornerRadius](QPainter& painter) {
        painter.save();
        // Multiplied, so that an opacity already set on the painter still counts.
        painter.setOpacity(painter.opacity() * opacity);
        drawSmooth(painter, picture.image(), toQt(into), cornerRadius);
        painter.restore();
    });
}

// The nested list starts without a transform. The outer one is put aside and applied once, to the
// finished whole; kept here too, it would count twice.
void Canvas::begin() {
    lists_.emplace_back();
    outer_.push_back(transform_);
    transform_ = {};
}

// Belongs to exactly one `begin`. It restores the outer transform, so whatever is added next lands
// in the outer list with the right place.
DisplayList Canvas::end() {
    auto list = std::move(lists_.back());
    lists_.pop_back();
    transform_ = outer_.back();
    outer_.pop_back();
    return list;
}

static std::uint64_t hashOf(const DisplayList& list) {
    Hash hash;
    for (auto& item : list)
        hash.add(item.hash);
    return hash.value();
}

static Rect boundsOf(const DisplayList& list) {
    Rect result;
    for (auto& item : list)
        result = result.united(item.bounds);
    return result;
}

void Canvas::endClip(const ShapePath& path) {
    auto list = std::make_shared<const DisplayList>(end());
    QPainterPath outline = toQt(path);
    // Nothing shows outside the path or outside the content, so their common part is enough.
    Rect bounds = boundsOf(*list).intersected(fromQt(outline.controlPointRect()));
    auto hash = Hash().add(std::uint64_t(5)).add(hashOf(*list)).add(path).value();
    add(hash, bounds, [list, outline](QPainter& painter) { paintClipped(painter, *list, outline); });
}

void Canvas::endLayer(const LayerEffects& effects) {
    // Has to come before the early return: an invisible layer must also take its list and
    // transform off the stacks.
    auto list = std::make_shared<const DisplayList>(end());
    if (effects.opacity <= 0) return;
    Rect content = boundsOf(*list), bounds = content;
    RGBA shadow = effects.shadow.in(scheme);
    // The shadow is the content moved by its offset and grown by three times the radius, 4.5 for a
    // radius of 1.5. The content's own bounds stay in the union, as the shadow may lie to one
    // side.
    if (shadow.alpha > 0) bounds = bounds.united(content.moved(effects.shadowOffset).inset(-effects.shadowRadius * 3));
    Hash hash;
    hash.add(std::uint64_t(6)).add(hashOf(*list)).add(effects.opacity).add(effects.brightness);
    hash.add(effects.shadow).add(effects.shadowRadius).add(effects.shadowOffset).add(std::uint64_t(scheme));
    LayerPainter layer{list, hashOf(*list), content, effects, shadow};
    add(hash.value(), bounds, [layer = std::move(layer)](QPainter& painter) { layer.paint(painter); });
}

void Canvas::addLive(LiveLayer layer) {
    // More than one list means that a `begin` is still open. The layer then becomes an ordinary
    // item, drawn with the time captured here.
    if (lists_.size() > 1) {
        // Inside something that is clipped or faded as a whole it rests.
        auto draw = [layer, time = time_](QPainter& painter) { layer.draw(painter, layer.bounds, time); };
        return add(layer.hash, layer.bounds, std::move(draw));
    }
    // `add` isn't used on this path, so the transform has to be applied to the bounds here.
    layer.bounds = transform_.apply(layer.bounds);
    // What was drawn so far lies beneath it.
    auto& list = lists_.front();
    std::move(list.begin(), list.end(), std::back_inserter(below_));
    // Moving the items leaves emptied ones behind. They have to go, so that the list holds just
    // what is drawn from here on.
    list.clear();
    live_.push_back(std::move(layer));
}

// Expects each `begin` to be closed, as it takes the first list alone. That list holds what came
// after the last live layer, or everything if there was none.
Canvas::Result Canvas::finish() {
    return {std::move(below_), std::move(lists_.front()), std::move(live_), framesPerSecond_};
}

} // namespace mac
