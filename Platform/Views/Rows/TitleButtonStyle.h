#pragma once

#include "EnvironmentKeys.h"
#include "Shape.h"

namespace mac {

/// For titles that are pressed: as `PlainButtonStyle`, with a ring while the title has the keyboard.
struct TitleButtonStyle {
    /// Where the ring lies, from the edges of the title inwards.
    Padding ring{.horizontal = -5, .vertical = -2};

    View body(const ButtonConfiguration& button, Context& context) const {
        return PlainButtonStyle{}.body(button, context).overlay(when(context[env::isFocused], [&] {
            return RoundedRectangle(5).strokeBorder(context[env::focusRing], 2).padding(ring).hitTesting(false);
        }));
    }
};

} // namespace mac
