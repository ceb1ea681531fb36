#pragma once

#include "View.h"

namespace mac {

/// The first of several layouts whose ideal width fits into the width offered, or else the last one.
struct FirstThatFits : View {
    FirstThatFits(Children layouts);
};

} // namespace mac
