/*
 * Builds all of the layouts at once and shows one of them, chosen by width. Each is wrapped in a
 * candidate that carries a flag, which the arrangement sets and which painting, hit testing and
 * hiding obey. Measuring chooses by the proposed width and arranging by the final one, so the
 * flags change only when the layout is settled.
 */
#include "FirstThatFits.h"

#include "Describe.h"

namespace mac {

namespace {

struct Candidate final : Element {
    using Element::Element;
    // False until the first arrangement, so nothing is painted before a choice is made.
    bool isShown = false;

    void paint(Canvas& canvas) const override {
        if (isShown) paintChildren(canvas);
    }
    bool letsThrough(Point) const override { return isShown; }
    bool isHidden() const override { return !isShown; }
};

struct FirstThatFitsElement final : Element {
    using Element::Element;

    Size sizeThatFits(const Proposal& proposal) override {
        Element* chosen = choose(proposal.width);
        return chosen ? chosen->measure(proposal) : Size{};
    }
    void arrange(Size size) override {
        Element* chosen = choose(size.width);
        for (auto& child : children()) {
            // The cast relies on the builder below, which wraps each child in a `Candidate`.
            static_cast<Candidate&>(*child).isShown = child.get() == chosen;
            if (child.get() == chosen) child->place({0, 0, size.width, size.height});
        }
    }

private:
    // With ideal widths of 300, 200 and 100 and 220 offered, the second is chosen. Without a width
    // the first is, and where none fits, the last.
    Element* choose(std::optional<double> width) const {
        constexpr double rounding = 0.5;
        for (auto& child : children())
            if (!width || child->measure({}).width <= *width + rounding) return child.get();
        return children().empty() ? nullptr : children().back().get();
    }
};

} // namespace

FirstThatFits::FirstThatFits(Children layouts) :
    View(describe([layouts = layouts.views()](Context& context) {
        std::vector<std::unique_ptr<Element>> candidates;
        for (auto& element : context.buildAll(layouts))
            candidates.push_back(std::make_unique<Candidate>(std::move(element)));
        return std::make_unique<FirstThatFitsElement>(std::move(candidates));
    })) {}

} // namespace mac
