#pragma once

#include "Context.h"
#include "Element.h"

namespace mac {

/// The place of a struct with a body: what is rebuilt when one of its states changes.
class Composite : public Element {
public:
    Composite(std::shared_ptr<const BodyDescription> description, const Context& context);
    ~Composite() override;

    void rebuild();
    bool isNothing() const override { return children().empty() || Element::isNothing(); }

private:
    std::shared_ptr<const BodyDescription> description_;
    Context context_;
    std::vector<std::shared_ptr<void>> states_;
};

} // namespace mac
