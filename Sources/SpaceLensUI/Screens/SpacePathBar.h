#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The way to the open folder, with the buttons to go back, forward and up.
struct SpacePathBar {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
