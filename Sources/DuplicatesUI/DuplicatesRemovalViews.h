#pragma once

#include "DuplicatesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct DuplicatesRemovalBar {
    DuplicatesSession& session;
    View body(Context& context) const;
};

/// What goes, and whether the user wants it.
struct DuplicatesRemovalQuestion {
    DuplicatesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
