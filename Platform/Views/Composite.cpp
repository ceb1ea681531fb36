#include "Composite.h"

#include "ViewTree.h"

namespace mac {

Composite::Composite(std::shared_ptr<const BodyDescription> description, const Context& context) :
    description_(std::move(description)), context_(context) {
    context_.owner_ = context_.identity_;
    context_.tree_->enter(context_.identity_, this);
    rebuild();
}

Composite::~Composite() { context_.tree_->leave(context_.identity_, this); }

void Composite::rebuild() {
    // What was there lives until its successor is built, so that the successor finds its memory.
    std::vector<std::shared_ptr<void>> states;
    context_.kept_ = &states;
    View view = description_->body(context_);
    context_.kept_ = nullptr;
    auto built = context_.build(view);
    auto old = replaceChild(std::move(built));
    std::swap(states, states_);
    invalidateLayout();
}

} // namespace mac
