#pragma once

#include "Theme.h"

namespace norvale {

/// A notice: an icon, a sentence and one button.
struct Callout {
    enum class ButtonKind { secondary, plain };
    std::string symbol;
    std::string text;
    std::string buttonTitle;
    ButtonKind buttonKind;
    std::function<void()> action;

    View body(Context& context) const;
};

} // namespace norvale
