/*
 * Turns a drawing function into an element that runs it with the element's own size whenever it
 * paints onto a canvas.
 */
#include "Drawing.h"

#include "Describe.h"

namespace mac {

namespace {

using Draw = std::function<void(Canvas&, Size)>;

struct DrawingElement final : Element {
    Draw draw;
    explicit DrawingElement(Draw given) : draw(std::move(given)) {}

    // Takes the whole proposed room; a side without a proposal becomes 10.
    Size sizeThatFits(const Proposal& proposal) override {
        return {proposal.width.value_or(10), proposal.height.value_or(10)};
    }
    void paint(Canvas& canvas) const override { draw(canvas, frame().size()); }
    bool isHit(Point point) const override { return bounds().contains(point); }
};

} // namespace

Drawing::Drawing(Draw draw) :
    View(describe([draw = std::move(draw)](Context&) { return std::make_unique<DrawingElement>(draw); })) {}

} // namespace mac
