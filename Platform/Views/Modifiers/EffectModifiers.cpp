/*
 * Changes how a view is drawn and hit while its layout stays the same: no element here measures or
 * arranges. Each modifier wraps the built content in an element that paints its children through a
 * changed canvas. Values that can be animated are held as `Moving`: painting reads `at(canvas)`,
 * the value for this moment, while points and hit tests use `target()`, the value it is heading
 * for.
 */
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Moving.h"
#include "Shape.h"

namespace mac {
namespace {

struct Offset : Element {
    std::shared_ptr<Moving<Point>> by;
    Offset(std::unique_ptr<Element> inner, std::shared_ptr<Moving<Point>> given) :
        Element(std::move(inner)), by(std::move(given)) {}

    void paint(Canvas& canvas) const override {
        canvas.moved(by->at(canvas), [&] { paintChildren(canvas); });
    }
    // The two mappings must stay each other's inverse. With an offset of (10, 0), the point (15,
    // 3) outside is (5, 3) in the child, even while the drawing is still on its way there.
    Point toChild(const Element&, Point p) const override { return p - by->target(); }
    Point fromChild(const Element&, Point p) const override { return p + by->target(); }
};

/// Turned and scaled about a point of itself.
struct Transformed : Element {
    std::shared_ptr<Moving<double>> degrees;
    std::shared_ptr<Moving<Point>> scale;
    UnitPoint anchor;

    Transformed(std::unique_ptr<Element> inner, std::shared_ptr<Moving<double>> d, std::shared_ptr<Moving<Point>> s,
                UnitPoint a) :
        Element(std::move(inner)), degrees(std::move(d)), scale(std::move(s)), anchor(a) {}

    // Scales first and turns afterwards, so uneven factors stretch the content along its own axes,
    // not along the turned ones. The anchor is taken from the current bounds and is the point that
    // stays in place.
    Transform transform(double angle, Point factor) const {
        return Transform::scale(factor.x, factor.y).then(Transform::rotation(angle)).about(anchor.in(bounds()));
    }
    void paint(Canvas& canvas) const override {
        double angle = degrees->at(canvas);
        Point factor = scale->at(canvas);
        // Without a turn or a scale the children are painted directly, with no transform on the
        // canvas.
        if (angle == 0 && factor == Point{1, 1}) return paintChildren(canvas);
        canvas.transformed(transform(angle, factor), [&] { paintChildren(canvas); });
    }
    Point toChild(const Element&, Point p) const override {
        return transform(degrees->target(), scale->target()).inverted().apply(p);
    }
    Point fromChild(const Element&, Point p) const override {
        return transform(degrees->target(), scale->target()).apply(p);
    }
};

// Serves both `rotation()` and `scale()`, each passing the neutral value for the other. Chaining
// them makes two elements, and the outer one works on the result of the inner.
View transformed(const View& content, double degrees, Point scale, UnitPoint anchor) {
    return describe([=](Context& context) {
        auto angle = Moving<double>::make(context, degrees);
        auto factor = Moving<Point>::make(context, scale);
        return wrap<Transformed>(context.build(content), angle, factor, anchor);
    });
}

struct Effect : Element {
    using Numbers = std::shared_ptr<Moving<double>>;
    Numbers opacity, brightness, shadowRadius;
    std::shared_ptr<Moving<Paint>> shadow;
    std::shared_ptr<Moving<Point>> shadowOffset;

    // The three doubles are made with different numbers, while the paint and the point, each the
    // only one of its type here, go without. Another double would need a number of its own.
    Effect(std::unique_ptr<Element> inner, Context& context, const LayerEffects& e) :
        Element(std::move(inner)),
        opacity(Moving<double>::make(context, e.opacity, 1)),
        brightness(Moving<double>::make(context, e.brightness, 2)),
        shadowRadius(Moving<double>::make(context, e.shadowRadius, 3)),
        shadow(Moving<Paint>::make(context, e.shadow)),
        shadowOffset(Moving<Point>::make(context, e.shadowOffset)) {}

    void paint(Canvas& canvas) const override {
        // The shadow is animated as a `Paint` but has to hold a plain `Color`, since `std::get`
        // throws for any other kind.
        LayerEffects now{.opacity = opacity->at(canvas),
                         .brightness = brightness->at(canvas),
                         .shadow = std::get<Color>(shadow->at(canvas).value()),
                         .shadowRadius = shadowRadius->at(canvas),
                         .shadowOffset = shadowOffset->at(canvas)};
        // A layer is used only if it would show: at full opacity, with no brightness change and an
        // invisible shadow, the children are painted directly. The shadow's alpha is looked up in
        // the canvas's scheme, because a color can differ between light and dark.
        bool isPlain = now.opacity >= 1 && now.brightness == 0;
        if (isPlain && now.shadow.in(canvas.scheme).alpha == 0) return paintChildren(canvas);
        canvas.layer(now, [&] { paintChildren(canvas); });
    }
    // Goes by the target: a view fading out to 0 stops taking clicks at once, though it can still
    // be seen, and one fading in takes them from the start.
    bool letsThrough(Point) const override { return opacity->target() > 0; }
};

View effect(const View& content, LayerEffects effects) {
    return describe([=](Context& context) { return wrap<Effect>(context.build(content), context, effects); });
}

struct Clipped : Element {
    std::optional<Shape> shape;
    Clipped(std::unique_ptr<Element> inner, std::optional<Shape> given) :
        Element(std::move(inner)), shape(std::move(given)) {}

    ShapePath path() const { return shape ? shape->path(bounds()) : ShapePath::rect(bounds()); }
    void paint(Canvas& canvas) const override {
        canvas.clipped(path(), [&] { paintChildren(canvas); });
    }
    // What is cut away can't be clicked either. The bounds are tested first, so the path is only
    // made for points inside them, and without a shape the bounds are the whole answer.
    bool letsThrough(Point p) const override { return bounds().contains(p) && (!shape || path().contains(p)); }
    bool clips() const override { return true; }
};

/// Draws what is inside in light or dark.
struct Schemed : Element {
    ColorScheme scheme;
    Schemed(std::unique_ptr<Element> inner, ColorScheme given) : Element(std::move(inner)), scheme(given) {}
    void paint(Canvas& canvas) const override {
        // The canvas is shared with whatever is painted next, so the outer scheme has to be put
        // back after the children.
        auto outer = std::exchange(canvas.scheme, scheme);
        paintChildren(canvas);
        canvas.scheme = outer;
    }
};

} // namespace

View View::offset(double x, double y) const {
    return describe([=, content = *this](Context& context) {
        return wrap<Offset>(context.build(content), Moving<Point>::make(context, {x, y}));
    });
}
View View::rotation(double degrees, UnitPoint anchor) const { return transformed(*this, degrees, {1, 1}, anchor); }
View View::scale(double x, double y, UnitPoint anchor) const { return transformed(*this, 0, {x, y}, anchor); }

View View::opacity(double opacity) const { return effect(*this, {.opacity = opacity}); }
View View::brightness(double amount) const { return effect(*this, {.brightness = amount}); }
View View::shadow(Color color, double radius, double x, double y) const {
    return effect(*this, {.shadow = color, .shadowRadius = radius, .shadowOffset = {x, y}});
}

View View::clipped() const {
    return describe(
        [content = *this](Context& context) { return wrap<Clipped>(context.build(content), std::nullopt); });
}
View View::clipShape(const Shape& shape) const {
    return describe(
        [content = *this, shape](Context& context) { return wrap<Clipped>(context.build(content), shape); });
}
View View::cornerRadius(double radius) const { return clipShape(RoundedRectangle(radius)); }

// The scheme is needed twice: in the environment for views that read it while they are built, and
// on the canvas for colors that are looked up while painting.
View View::colorScheme(ColorScheme scheme) const {
    return describe([scheme, content = *this](Context& context) {
        return wrap<Schemed>(context.with(env::colorScheme, scheme).build(content), scheme);
    });
}

} // namespace mac
