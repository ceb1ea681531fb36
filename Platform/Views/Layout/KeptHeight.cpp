/*
 * Remembers the greatest height its content was arranged in and reports at least that from then
 * on. The number outlives the element, because the context remembers it from one build to the
 * next.
 */
#include "KeptHeight.h"

#include "Describe.h"

namespace mac {
namespace {

struct KeptHeightElement : Element {
    std::shared_ptr<double> highest;
    KeptHeightElement(std::unique_ptr<Element> inner, std::shared_ptr<double> known) :
        Element(std::move(inner)), highest(std::move(known)) {}

    Size sizeThatFits(const Proposal& proposal) override {
        const Size size = child()->measure(proposal);
        return {size.width, std::max(size.height, *highest)};
    }
    // After 120, a content of 80 still gets 120 reported but is placed 80 high at the top. Only
    // arranging raises the mark, so trial measurements leave no trace.
    void arrange(Size size) override {
        const double height = std::min(size.height, child()->measure(Proposal(size)).height);
        child()->place({0, 0, size.width, height});
        *highest = std::max(*highest, height);
    }
};

} // namespace

View KeptHeight::body(View content, Context&) const {
    return describe([content = std::move(content)](Context& context) {
        return wrap<KeptHeightElement>(context.build(content), context.remember<double>());
    });
}

} // namespace mac
