#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The open folder as a list, largest first, with what is in its folders below them.
struct SpaceOutline {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
