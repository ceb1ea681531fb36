/*
 * Runs a body, builds the view it returns as the only child, and keeps the states that the body
 * remembered.
 */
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
    std::vector<std::shared_ptr<void>> states;
    context_.kept_ = &states;
    View view = description_->body(context_);
    context_.kept_ = nullptr;
    auto built = context_.build(view);
    // The old child and states are handed over only after the new ones are built, so the body can
    // still find what it remembered.
    context_.tree().retire(replaceChild(std::move(built)), std::exchange(states_, std::move(states)));
    invalidateLayout();
}

} // namespace mac
