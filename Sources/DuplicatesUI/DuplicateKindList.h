#pragma once

#include "DuplicatesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Narrows the groups to a kind of files, and says how much each can free.
struct DuplicateKindList {
    DuplicatesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
