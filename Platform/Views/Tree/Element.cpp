/*
 * Holds the tree of elements and the default behavior for layout and drawing. A parent measures
 * its children, then places them, and each place call arranges the next level; drawing goes down
 * the same way, shifted by each frame's origin. Parents own their children, which point back
 * without owning, so each change of children has to set that pointer.
 */
#include "Element.h"

#include <cmath>

#include "Canvas.h"

namespace mac {

Element::Element(std::vector<std::unique_ptr<Element>> children) : children_(std::move(children)) {
    // No child may be null here, unlike in add().
    for (auto& child : children_)
        child->parent_ = this;
}

void Element::add(std::unique_ptr<Element> child) {
    if (!child) return;
    child->parent_ = this;
    children_.push_back(std::move(child));
}

std::vector<std::unique_ptr<Element>> Element::replaceChildren(std::vector<std::unique_ptr<Element>> children) {
    std::swap(children_, children);
    for (auto& child : children_)
        child->parent_ = this;
    // The old children still point to this as their parent.
    return children;
}

// Leaves one child, or none if given null, and returns only the first of the old ones.
std::unique_ptr<Element> Element::replaceChild(std::unique_ptr<Element> child) {
    std::unique_ptr<Element> old;
    if (!children_.empty()) old = std::move(children_.front());
    children_.clear();
    add(std::move(child));
    return old;
}

Size Element::measure(const Proposal& proposal) {
    // Parents may ask several times in one layout. An answer holds until invalidateLayout clears
    // it.
    for (auto& known : measured_)
        if (known.proposal == proposal) return known.size;
    Size size = sizeThatFits(proposal);
    measured_.push_back({proposal, size});
    return size;
}

void Element::place(Rect frame) {
    // On whole points: edges between pixels look smeared.
    frame_ = {std::round(frame.x), std::round(frame.y), frame.width, frame.height};
    // Only the origin is rounded: an x of 10.4 becomes 10, while the size goes on unchanged.
    arrange(frame.size());
}

void Element::invalidateLayout() {
    // Goes up to the root, since the parents' kept sizes rest on this one.
    for (auto* element = this; element; element = element->parent_)
        element->measured_.clear();
}

void Element::draw(Canvas& canvas) const {
    canvas.moved(frame_.origin(), [&] { paint(canvas); });
}

void Element::paint(Canvas& canvas) const { paintChildren(canvas); }

void Element::paintChildren(Canvas& canvas) const {
    for (auto& child : children_)
        child->draw(canvas);
}

Size Element::sizeThatFits(const Proposal& proposal) { return child() ? child()->measure(proposal) : Size{}; }

void Element::arrange(Size size) {
    for (auto& child : children_)
        child->place({0, 0, size.width, size.height});
}

// Only an element with exactly one child can pass for nothing by default; one without children
// counts as something.
bool Element::isNothing() const { return children_.size() == 1 && children_.front()->isNothing(); }

std::unique_ptr<Element> Element::releaseChild() {
    auto child = replaceChild(nullptr);
    // It may live on elsewhere, longer than this.
    if (child) child->parent_ = nullptr;
    return child;
}

double Element::layoutPriority() const { return children_.size() == 1 ? children_.front()->layoutPriority() : 0; }

double Element::baseline(Size size, bool isFirst) {
    if (children_.empty()) return size.height;
    // Children have no place yet while their stack decides on one, so this asks as `arrange` will.
    place({frame_.x, frame_.y, size.width, size.height});
    auto& inner = isFirst ? *children_.front() : *children_.back();
    return inner.frame_.y + inner.baseline(inner.frame_.size(), isFirst);
}

Point Element::toWindow(Point local) const {
    // Stops at the root, whose own origin isn't added.
    for (auto* element = this; element->parent_; element = element->parent_)
        local = element->parent_->fromChild(*element, local);
    return local;
}

} // namespace mac
