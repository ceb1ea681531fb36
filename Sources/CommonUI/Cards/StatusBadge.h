#pragma once

#include "Theme.h"

namespace norvale {

/// Marks an item in a word or two; it always shows its whole text.
struct StatusBadge {
    enum class Kind { caution, critical, done };
    Kind kind;
    std::string text;

    View body(Context& context) const;
};

} // namespace norvale
