/*
 * Delays the building of its content until its own size is known. The element takes the size that
 * it is offered, and its arrangement calls the function with that size and builds the result in a
 * context kept for later.
 */
#include "GeometryReader.h"

#include "Describe.h"
#include "ViewTree.h"

namespace mac {
namespace {

struct ReaderElement : Element {
    std::function<View(Size)> content;
    Context context;
    std::optional<Size> shown;

    ReaderElement(std::function<View(Size)> make, Context place) :
        content(std::move(make)), context(std::move(place)) {}

    // There is no child before the first arrangement; a stack would leave out an element that
    // calls itself nothing, and so never arrange it.
    bool isNothing() const override { return false; }
    Size sizeThatFits(const Proposal& proposal) override {
        return {proposal.width.value_or(10), proposal.height.value_or(10)};
    }
    void arrange(Size size) override {
        // Building again only for a new size keeps the present child through repeated layouts.
        if (shown != size) {
            shown = size;
            context.tree().retire(replaceChild(context.build(content(size))));
        }
        if (!child()) return;
        Size inner = child()->measure(Proposal(size));
        child()->place({0, 0, inner.width, inner.height});
    }
};

} // namespace

GeometryReader::GeometryReader(std::function<View(Size)> content) :
    View(describe([content = std::move(content)](Context& context) -> std::unique_ptr<Element> {
        return std::make_unique<ReaderElement>(content, context.forLater());
    })) {}

} // namespace mac
