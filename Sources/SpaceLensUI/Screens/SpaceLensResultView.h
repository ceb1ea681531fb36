#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The map of a measured place: how full the disk is, the open folder as list and chart, and what is checked.
struct SpaceLensResultView {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
