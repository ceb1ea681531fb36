#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// How much is checked, and the way to the Trash.
struct SpaceRemovalBar {
    SpaceLensSession& session;
    View body(Context& context) const;
};

/// The sheet of a removal: the question, the progress, the result.
struct SpaceRemovalFlowView {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
