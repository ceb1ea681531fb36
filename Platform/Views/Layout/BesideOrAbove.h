#pragma once

#include "View.h"

namespace mac {

/// A text and what belongs to it, such as buttons, at the two ends of a line. Where they don't fit, the text stands
/// above. Unlike in `FirstThatFits` each of them is there once, so buttons keep the keyboard when the layout changes.
struct BesideOrAbove : View {
    BesideOrAbove(View text, View others, double spacing = 12);
};

} // namespace mac
