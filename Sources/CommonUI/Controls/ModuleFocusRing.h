#pragma once

#include "Theme.h"

namespace norvale {

/// A line around the control that has the keyboard, four points outside its shape.
struct ModuleFocusRing {
    Shape shape;

    View body(View content, Context& context) const {
        return content.overlay(when(context[env::isFocused], [&] {
            return shape.inset(-4).strokeBorder(Theme::focusRing, 2).hitTesting(false);
        }));
    }
};

} // namespace norvale
