#pragma once

#include <functional>

#include "View.h"

namespace mac {

/// A part of the window that takes the keyboard as a whole. Its content gets the function that hands the keyboard over,
/// as when a click on a row goes on with the arrow keys:
///
///     View(KeyboardArea([=](auto take) { return Button(name, [=] { choose(); take(); }); })).onKey(…)
struct KeyboardArea : View {
    explicit KeyboardArea(std::function<View(std::function<void()> take)> content);
};

} // namespace mac
