#pragma once

#include "Views.h"

namespace norvale {

/// A capsule to type a search into, with a button that empties it.
struct ModuleSearchField {
    Binding<std::string> text;
    std::string prompt;
    View body(Context& context) const;
};

} // namespace norvale
