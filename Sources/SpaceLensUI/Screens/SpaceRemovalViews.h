#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// How much is checked, and the way to the Trash.
struct SpaceRemovalBar {
    SpaceLensSession& session;
    View body(Context& context) const;
};

/// What goes, and whether the user wants it.
struct SpaceRemovalQuestion {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
