/*
 * Decides the size and place of a view by wrapping it in an element that stands between it and its
 * container. On the way down, `sizeThatFits()` turns the container's proposal into one for the
 * child; on the way back it turns the child's answer into a size of its own. `arrange()` then gets
 * the final size and places the child in it. A side missing from a proposal has no offer, which
 * differs from an offer of 0.
 */
#include <cmath>

#include "Describe.h"

namespace mac {
namespace {

// Gives the top left corner for the inner size. A width of 40 centered in 100 starts at 30; one of
// 120 starts at -10 and sticks out equally on both sides. The horizontal alignment is used by its
// number, 0 for the near side, 1 for the middle and others for the far side, so the order of that
// enum matters.
Point aligned(Alignment alignment, Size inner, Size room) {
    auto place = [](int side, double free) { return side == 0 ? 0 : side == 1 ? free / 2 : free; };
    int vertical = alignment.vertical == VerticalAlignment::top      ? 0
                   : alignment.vertical == VerticalAlignment::bottom ? 2
                                                                     : 1;
    return {place(int(alignment.horizontal), room.width - inner.width), place(vertical, room.height - inner.height)};
}

struct Padded : Element {
    Padding padding;
    Padded(std::unique_ptr<Element> inner, Padding given) : Element(std::move(inner)), padding(given) {}

    // Offered 100 with 8 on either side, the child gets 84; if it takes 50, the result is 66. The
    // limits at 0 keep padding that is wider than the room from making an offer negative, and a
    // side without an offer stays without one.
    Size sizeThatFits(const Proposal& proposal) override {
        double across = padding.left() + padding.right(), down = padding.above() + padding.below();
        Proposal inner = proposal;
        if (inner.width) inner.width = std::max(0.0, *inner.width - across);
        if (inner.height) inner.height = std::max(0.0, *inner.height - down);
        Size size = child()->measure(inner);
        return {std::max(0.0, size.width + across), std::max(0.0, size.height + down)};
    }
    void arrange(Size size) override {
        child()->place({padding.left(), padding.above(), std::max(0.0, size.width - padding.left() - padding.right()),
                        std::max(0.0, size.height - padding.above() - padding.below())});
    }
};

struct Framed : Element {
    Frame f;
    Framed(std::unique_ptr<Element> inner, Frame given) : Element(std::move(inner)), f(given) {}

    // What the child is offered on one side. A fixed length beats everything, and the ideal only
    // stands in for a missing offer. The lower limit is applied last, so it wins over a smaller
    // upper one.
    static std::optional<double> offer(std::optional<double> offered, const std::optional<double>& fixed,
                                       const std::optional<double>& least, const std::optional<double>& ideal,
                                       const std::optional<double>& most) {
        if (fixed) return fixed;
        if (!offered) offered = ideal;
        if (!offered) return offered;
        return std::max(std::min(*offered, most.value_or(infinity)), least.value_or(0));
    }
    // How long the frame itself is on one side. Without limits it takes the child's length. With
    // only an upper limit of 300 and a child of 60, an offer of 200 gives 200 and one of 500 gives
    // 300, so the frame grows past its child. With only a lower limit of 100, the same child gives
    // 100 for either offer.
    static double measure(double inner, std::optional<double> offered, const std::optional<double>& fixed,
                          const std::optional<double>& least, const std::optional<double>& ideal,
                          const std::optional<double>& most) {
        if (fixed) return *fixed;
        if (!least && !most) return ideal && !offered ? *ideal : inner;
        // Within its limits the frame follows the offer, on sides that have a limit.
        double low = least ? *least : std::min(inner, most.value_or(infinity));
        double high = most ? *most : std::max(inner, low);
        // `std::clamp` is undefined if its lower bound is above the upper one, so the upper bound
        // is raised when the limits contradict each other.
        return std::clamp(offered.value_or(ideal.value_or(inner)), low, std::max(low, high));
    }
    Size sizeThatFits(const Proposal& p) override {
        Size inner = child()->measure({offer(p.width, f.width, f.minWidth, f.idealWidth, f.maxWidth),
                                       offer(p.height, f.height, f.minHeight, f.idealHeight, f.maxHeight)});
        return {measure(inner.width, p.width, f.width, f.minWidth, f.idealWidth, f.maxWidth),
                measure(inner.height, p.height, f.height, f.minHeight, f.idealHeight, f.maxHeight)};
    }
    // The child is measured again for the final size, which can differ from the one proposed
    // before. It keeps the size it answers with, even if that is larger than the frame, and is
    // only aligned.
    void arrange(Size size) override {
        Size inner = child()->measure(Proposal(size));
        Point at = aligned(f.alignment, inner, size);
        child()->place({at.x, at.y, inner.width, inner.height});
    }
};

struct Fixed : Element {
    bool horizontal, vertical;
    Fixed(std::unique_ptr<Element> inner, bool h, bool v) : Element(std::move(inner)), horizontal(h), vertical(v) {}

    Size sizeThatFits(const Proposal& p) override {
        // A fixed side drops the offer, so the child chooses its length as if there were no limit
        // and may become larger than the room.
        return child()->measure({horizontal ? std::nullopt : p.width, vertical ? std::nullopt : p.height});
    }
};

struct Prioritized : Element {
    double priority;
    Prioritized(std::unique_ptr<Element> inner, double given) : Element(std::move(inner)), priority(given) {}
    double layoutPriority() const override { return priority; }
};

struct Proportioned : Element {
    double ratio;
    bool fills;
    Proportioned(std::unique_ptr<Element> inner, double r, bool f) : Element(std::move(inner)), ratio(r), fills(f) {}

    // Fits into the offer or covers it, at a ratio of width to height. For a ratio of 2 in 100 by
    // 100, fitting gives 100 by 50 and filling 200 by 100. If one side is unlimited, the other
    // decides; if both are, the child's ideal width does, and its height is replaced by the one
    // from the ratio.
    Size sizeThatFits(const Proposal& p) override {
        double width = p.width.value_or(infinity), height = p.height.value_or(infinity);
        if (std::isinf(width) && std::isinf(height)) {
            Size ideal = child()->measure({});
            return {ideal.width, ideal.width / ratio};
        }
        bool isWide = fills ? width / ratio > height : width / ratio < height;
        if (std::isinf(width)) isWide = false;
        if (std::isinf(height)) isWide = true;
        return isWide ? Size{width, width / ratio} : Size{height * ratio, height};
    }
};

/// A content and what lies exactly under or over it.
struct Layered : Element {
    Alignment alignment;
    bool isOver;
    Layered(std::unique_ptr<Element> inner, std::unique_ptr<Element> other, Alignment a, bool over) :
        alignment(a), isOver(over) {
        // In the order in which they are painted.
        if (!isOver) add(std::move(other));
        add(std::move(inner));
        if (isOver) add(std::move(other));
    }
    // Finds the content by its place among the children, so it relies on the order of adding in
    // the constructor and on both children being there.
    Element& content() const { return isOver ? *children().front() : *children().back(); }

    // Only the content counts for the size; the other view is fitted to it in `arrange()` and may
    // stick out without taking more room.
    Size sizeThatFits(const Proposal& p) override { return content().measure(p); }
    void arrange(Size size) override {
        for (auto& each : children()) {
            if (each.get() == &content()) {
                each->place({0, 0, size.width, size.height});
                continue;
            }
            Size inner = each->measure(Proposal(size));
            Point at = aligned(alignment, inner, size);
            each->place({at.x, at.y, inner.width, inner.height});
        }
    }
    // These answer for the content, so that a container treats it as it would without the extra
    // layer. The baseline needs no shift, because the content fills the whole element.
    bool isNothing() const override { return content().isNothing(); }
    double layoutPriority() const override { return content().layoutPriority(); }
    double baseline(Size size, bool isFirst) override { return content().baseline(size, isFirst); }
};

View layered(const View& content, View other, Alignment alignment, bool isOver) {
    return describe(
        [content, other = std::move(other), alignment, isOver](Context& context) -> std::unique_ptr<Element> {
            // The numbers 0 and 1 tell the two views apart within one context. If the content
            // builds nothing, the other view isn't built at all; if the other one is missing, the
            // content is returned without a layer around it.
            auto inner = context.build(content, 0);
            if (!inner) return nullptr;
            auto second = context.build(other, 1);
            if (!second) return inner;
            return std::make_unique<Layered>(std::move(inner), std::move(second), alignment, isOver);
        });
}

// Keeps its room in the layout, since it changes neither measuring nor placing; the content is
// just not painted and gets no clicks.
struct Hideable : Element {
    bool isOut;
    Hideable(std::unique_ptr<Element> inner, bool given) : Element(std::move(inner)), isOut(given) {}
    void paint(Canvas& canvas) const override {
        if (!isOut) paintChildren(canvas);
    }
    bool letsThrough(Point) const override { return !isOut; }
    bool isHidden() const override { return isOut; }
};

} // namespace

View View::padding(Padding padding) const {
    return describe([=, content = *this](Context& context) { return wrap<Padded>(context.build(content), padding); });
}
View View::frame(Frame frame) const {
    return describe([=, content = *this](Context& context) { return wrap<Framed>(context.build(content), frame); });
}
View View::fixedSize(bool horizontal, bool vertical) const {
    return describe(
        [=, content = *this](Context& context) { return wrap<Fixed>(context.build(content), horizontal, vertical); });
}
View View::layoutPriority(double priority) const {
    return describe(
        [=, content = *this](Context& context) { return wrap<Prioritized>(context.build(content), priority); });
}
View View::aspectRatio(double widthToHeight, bool fills) const {
    return describe([=, content = *this](Context& context) {
        return wrap<Proportioned>(context.build(content), widthToHeight, fills);
    });
}
View View::background(View background, Alignment alignment) const {
    return layered(*this, std::move(background), alignment, false);
}
View View::overlay(View overlay, Alignment alignment) const {
    return layered(*this, std::move(overlay), alignment, true);
}

View View::hidden(bool isHidden) const {
    return describe(
        [content = *this, isHidden](Context& context) { return wrap<Hideable>(context.build(content), isHidden); });
}

} // namespace mac
