/*
 * Puts two views on one line when their ideal widths and the spacing fit, and otherwise sets the
 * first above the second. The builder makes a single element that holds both. That element decides
 * again from the width in each measurement and each arrangement, through the same test, so the
 * height it reports and the places it gives follow one rule.
 */
#include "BesideOrAbove.h"

#include <algorithm>

#include "Describe.h"

namespace mac {

namespace {

struct BesideOrAboveElement final : Element {
    double spacing;
    BesideOrAboveElement(std::vector<std::unique_ptr<Element>> both, double given) :
        Element(std::move(both)), spacing(given) {}

    Size sizeThatFits(const Proposal& proposal) override {
        const double width = proposal.width.value_or(idealWidth());
        const double first = text().measure({width, {}}).height, second = others().measure({width, {}}).height;
        return {width, isBeside(width) ? std::max(first, second) : first + spacing / 2 + second};
    }
    void arrange(Size size) override {
        const Size first = text().measure({size.width, {}}), second = others().measure({size.width, {}});
        const double share = isBeside(size.width) ? 0.5 : 0; // of the free height that is above the text
        text().place({0, share * (size.height - first.height), first.width, first.height});
        others().place(
            {size.width - second.width, (1 - share) * (size.height - second.height), second.width, second.height});
    }

private:
    Element& text() const { return *children().front(); }
    Element& others() const { return *children().back(); }
    double idealWidth() const { return text().measure({}).width + spacing + others().measure({}).width; }
    bool isBeside(double width) const {
        // Half a point of tolerance, so that a width rounded a little below the ideal one doesn't
        // break the line.
        constexpr double rounding = 0.5;
        return idealWidth() <= width + rounding;
    }
};

} // namespace

BesideOrAbove::BesideOrAbove(View text, View others, double spacing) :
    View(describe([=](Context& context) -> std::unique_ptr<Element> {
        auto both = context.buildAll({text, others});
        // A view that builds nothing leaves the other one to stand alone, so the element can rely
        // on having two children.
        if (both.size() < 2) return both.empty() ? nullptr : std::move(both.front());
        return std::make_unique<BesideOrAboveElement>(std::move(both), spacing);
    })) {}

} // namespace mac
