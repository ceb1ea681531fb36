/*
 * Shows a part of a content through a clipped window and moves it by wheel, keys and scroll bar.
 * The place lives in a shared `Scrolling`, which the element, the bar and the event handlers all
 * hold. A handler changes the offset there and asks for a new layout; the arrangement then updates
 * the sizes, limits the offset to them and places the content accordingly.
 */
#include "KeptScrollArea.h"

#include "Canvas.h"
#include "Describe.h"
#include "LayOutAgain.h"
#include "ScrollBar.h"

namespace mac {
namespace {

struct ScrollAreaElement : Element {
    Axis axis;
    bool showsEnd, fitsContent;
    std::shared_ptr<Scrolling> scrolling;
    std::shared_ptr<PointerTarget> pointer;
    std::shared_ptr<FocusTarget> keys;
    Accessibility words{.role = Role::scrollArea, .isContainer = true};

    explicit ScrollAreaElement(std::vector<std::unique_ptr<Element>> parts) : Element(std::move(parts)) {}
    Element& content() const { return *children().front(); }

    // Leaves the scrolled axis open, so the content reports its full length in place of squeezing
    // into the visible part.
    Proposal offer(const Proposal& p) const {
        return axis == Axis::vertical ? Proposal(p.width, std::nullopt) : Proposal(std::nullopt, p.height);
    }
    Size sizeThatFits(const Proposal& proposal) override {
        Size inner = content().measure(offer(proposal));
        // The area takes the height offered even if its content is lower, unless it is to fit the
        // content. The cap of 1e6 keeps the answer finite when a stack measures with infinity.
        if (axis == Axis::vertical && proposal.height)
            inner.height = std::min(*proposal.height, fitsContent ? inner.height : 1e6);
        if (axis == Axis::horizontal && proposal.width) inner.width = std::min(*proposal.width, 1e6);
        return inner;
    }
    void arrange(Size size) override {
        Size inner = content().measure(offer(size));
        // Never smaller than the visible part, so a short content has nowhere to scroll to.
        const Size whole = {std::max(inner.width, size.width), std::max(inner.height, size.height)};
        // Must be compared before the two sizes are overwritten below.
        const bool hasChanged = scrolling->content != whole || scrolling->visible != size;
        scrolling->visible = size;
        scrolling->content = whole;
        // Moving to the same offset isn't idle: it limits the offset to the new sizes. With 400
        // visible, an offset of 600 becomes 300 when the content shrinks from 1000 to 700.
        scrolling->moveTo(showsEnd && hasChanged ? scrolling->furthest() : scrolling->offset);
        // Along the axis the content is shifted back by the offset; across it, it is centred.
        double x = axis == Axis::vertical ? (size.width - inner.width) / 2 : -scrolling->offset.x;
        double y = axis == Axis::vertical ? -scrolling->offset.y : (size.height - inner.height) / 2;
        content().place({x, y, inner.width, inner.height});
        // Whatever follows the content, here the bar, covers the visible part and doesn't scroll.
        for (std::size_t i = 1; i < children().size(); ++i)
            children()[i]->place({0, 0, size.width, size.height});
    }
    void bringIntoView(const Rect& area) override {
        // The area is given relative to the visible part; adding the offset makes it a place in
        // the content.
        Rect in = area.moved(scrolling->offset);
        Point to = scrolling->offset;
        // Moves no further than needed. With 200 visible, an area from 500 to 540 allows offsets
        // from 340 to 500: 0 becomes 340, and 400 stays. The inner maximum keeps the bounds in
        // order for an area larger than the visible part, whose end is then shown.
        to.x = std::clamp(to.x, in.right() - scrolling->visible.width,
                          std::max(in.x, in.right() - scrolling->visible.width));
        to.y = std::clamp(to.y, in.bottom() - scrolling->visible.height,
                          std::max(in.y, in.bottom() - scrolling->visible.height));
        scrolling->moveTo(to);
    }
    void paint(Canvas& canvas) const override {
        canvas.clipped(ShapePath::rect(bounds()), [&] { paintChildren(canvas); });
    }
    bool isHit(Point p) const override { return bounds().contains(p); }
    bool letsThrough(Point p) const override { return bounds().contains(p); }
    bool clips() const override { return true; }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return pointer; }
    std::shared_ptr<FocusTarget> focusTarget() const override { return keys; }
    const Accessibility* accessibility() const override {
        // An area that fits its content and has nothing to scroll isn't announced as a scroll
        // area.
        return fitsContent && scrolling->furthest() == Point{} ? nullptr : &words;
    }
};

} // namespace

View KeptScrollArea::body(Context&) const {
    return describe([*this](Context& context) -> std::unique_ptr<Element> {
        auto inner = context.build(content);
        if (!inner) return nullptr;
        auto again = layOutAgain(context);
        std::vector<std::unique_ptr<Element>> parts;
        parts.push_back(std::move(inner));
        // The bar comes after the content: the element takes its first child for the content and
        // places the rest over it.
        if (options.showsBar) parts.push_back(scrollBar(context, scrolling, options.axis, again));
        auto element = std::make_unique<ScrollAreaElement>(std::move(parts));
        element->axis = options.axis;
        element->showsEnd = options.showsEnd;
        element->fitsContent = options.fitsContent;
        element->scrolling = scrolling;
        // The target is remembered, while its handler is replaced at each build and so uses the
        // current scrolling and axis.
        element->pointer = context.remember<PointerTarget>();
        element->pointer->scroll = [axis = options.axis, scrolling = scrolling, again](Point delta) {
            // A wheel turns one way only; sideways areas follow it all the same.
            if (axis == Axis::horizontal && delta.x == 0) delta = {delta.y, 0};
            bool hasMoved = scrolling->moveBy(delta);
            if (hasMoved) again();
            return hasMoved;
        };
        element->keys = context.remember<FocusTarget>();
        element->keys->takesFocus = false;
        element->keys->key = [axis = options.axis, scrolling = scrolling, again](const KeyEvent& event) {
            auto by = scrollStep(event.chord.key, scrolling->visible.height);
            // The move stands last because it has an effect: it must not happen for other keys or
            // in a sideways area. At the end of the content it answers false, and the key counts
            // as unused.
            if (!by || axis == Axis::horizontal || !scrolling->moveBy({0, *by})) return false;
            again();
            return true;
        };
        return element;
    });
}

} // namespace mac
