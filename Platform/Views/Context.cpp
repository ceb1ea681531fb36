/*
 * Turns views into elements and derives the identities under which places in the tree keep their
 * memory. A parent numbers its children; that number, mixed with the parent's identity and the
 * view's kind, finds the same states and targets again at the next rebuild. Elements hold what was
 * remembered while they were built, and states reach back through the tree to have their owner
 * redrawn.
 */
#include "Context.h"

#include "Composite.h"
#include "Element.h"
#include "Stack.h"
#include "ViewTree.h"

namespace mac {

std::unique_ptr<Element> Context::build(const View& view, std::uint64_t number) {
    auto* description = view.description();
    if (!description) return nullptr;
    if (description->isGroup()) return build(VStack({view}), number);

    // Collects what the description remembers during its build. The element then holds it, so the
    // memory lasts at least as long as the element; if none is made, this hold on it ends here.
    std::vector<std::shared_ptr<void>> kept;
    Context inner = identifiedBy(mix(number, reinterpret_cast<std::uintptr_t>(description->kind())));
    inner.kept_ = &kept;
    auto element = description->build(inner);
    if (!element) return nullptr;
    element->identity_ = inner.identity_;
    std::move(kept.begin(), kept.end(), std::back_inserter(element->kept_));
    return element;
}

void Context::buildInto(const View& view, std::uint64_t number, std::vector<std::unique_ptr<Element>>& elements) {
    if (view.description() && view.description()->isGroup()) {
        Context inner = identifiedBy(number);
        view.description()->buildInto(inner, elements);
    } else if (auto element = build(view, number)) {
        elements.push_back(std::move(element));
    }
}

std::vector<std::unique_ptr<Element>> Context::buildAll(const std::vector<View>& views) {
    std::vector<std::unique_ptr<Element>> elements;
    elements.reserve(views.size());
    // The index also counts views that show nothing: in {a, empty, b}, b stays number 2 and keeps
    // its state when the middle view appears.
    for (std::size_t i = 0; i < views.size(); ++i)
        buildInto(views[i], i, elements);
    return elements;
}

std::shared_ptr<void> Context::rememberAny(std::uint64_t key, const std::function<std::shared_ptr<void>()>& make) {
    auto memory = tree_->remember(mix(identity_, key), make);
    if (kept_) kept_->push_back(memory);
    return memory->value;
}

std::function<void()> Context::invalidation() const {
    // Holds the tree weakly, so a callback that outlives it does nothing.
    return [tree = tree_->weak_from_this(), owner = owner_] {
        if (auto alive = tree.lock()) alive->invalidate(owner);
    };
}

void Description::buildInto(Context& context, std::vector<std::unique_ptr<Element>>& elements) const {
    if (auto element = build(context)) elements.push_back(std::move(element));
}

std::unique_ptr<Element> BodyDescription::build(Context& context) const {
    // The composite shares the description because it runs the body again at each rebuild.
    return std::make_unique<Composite>(std::static_pointer_cast<const BodyDescription>(shared_from_this()), context);
}

} // namespace mac
