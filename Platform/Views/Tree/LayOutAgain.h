#pragma once

#include <functional>

#include "Context.h"

namespace mac {

/// Places everything in the window anew, as after scrolling. Can be kept: it does nothing once the window is gone.
std::function<void()> layOutAgain(const Context& context);

} // namespace mac
