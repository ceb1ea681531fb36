/*
 * Shows a picture at its own size, stretched, fitted or filling. Each variant is a view around the
 * same ImageElement with another Fit, which decides both the size it asks for and how it paints.
 * An empty picture yields no element at all.
 */
#include "Image.h"

#include "Canvas.h"
#include "Describe.h"

#include <cmath>

namespace mac {

namespace {

enum class Fit { none, stretch, fit, fill };

struct ImageElement : Element {
    Picture picture;
    Fit fit;
    ImageElement(Picture given, Fit how) : picture(std::move(given)), fit(how) {}

    Size size() const { return {double(picture.width()), double(picture.height())}; }
    Size sizeThatFits(const Proposal& p) override {
        const Size own = size();
        if (fit == Fit::none) return own;
        Size room{p.width.value_or(own.width), p.height.value_or(own.height)};
        if (fit != Fit::fit || own.width <= 0 || own.height <= 0) return room;
        // A 200 by 100 picture in a room of 100 by 100 gets the scale 0.5 and becomes 100 by 50. A
        // side without a proposal sets no limit; without both, the picture keeps its own size.
        double scale =
            std::min(p.width ? room.width / own.width : infinity, p.height ? room.height / own.height : infinity);
        return std::isinf(scale) ? own : Size{own.width * scale, own.height * scale};
    }
    void paint(Canvas& canvas) const override {
        if (fit != Fit::fill) return canvas.image(picture, bounds());
        const Size own = size();
        // The larger scale covers both sides: 200 by 100 in 100 by 100 stays as it is, starts at x
        // = -50 and is clipped left and right.
        double scale = std::max(frame().width / own.width, frame().height / own.height);
        Size shown{own.width * scale, own.height * scale};
        Rect into{(frame().width - shown.width) / 2, (frame().height - shown.height) / 2, shown.width, shown.height};
        canvas.clipped(ShapePath::rect(bounds()), [&] { canvas.image(picture, into); });
    }
    bool isHit(Point p) const override { return bounds().contains(p); }
};

View image(const Picture& picture, Fit fit) {
    return describe([=](Context&) -> std::unique_ptr<Element> {
        if (picture.isNothing()) return nullptr;
        return std::make_unique<ImageElement>(picture, fit);
    });
}

} // namespace

// The base is initialised before the member, so the picture is copied into the view before it is
// moved from.
Image::Image(Picture picture) : View(image(picture, Fit::none)), picture_(std::move(picture)) {}
View Image::resizable() const { return image(picture_, Fit::stretch); }
View Image::scaledToFit() const { return image(picture_, Fit::fit); }
View Image::scaledToFill() const { return image(picture_, Fit::fill); }

} // namespace mac
