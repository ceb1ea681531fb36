#pragma once

#include "Context.h"
#include "Element.h"

namespace mac {

/// A view from a function that makes its element: `describe([=](Context& context) { return wrap<Padded>(…); })`.
template <class Build>
View describe(Build build) {
    struct Made final : Description {
        Build make;
        explicit Made(Build given) : make(std::move(given)) {}
        std::unique_ptr<Element> build(Context& context) const override { return make(context); }
    };
    return View(std::make_shared<const Made>(std::move(build)));
}

/// The element around a child; nothing around nothing.
template <class E, class... Arguments>
std::unique_ptr<Element> wrap(std::unique_ptr<Element> child, Arguments&&... arguments) {
    if (!child) return nullptr;
    return std::make_unique<E>(std::move(child), std::forward<Arguments>(arguments)...);
}

} // namespace mac
