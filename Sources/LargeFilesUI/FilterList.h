#pragma once

#include "LargeFilesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Narrows the table to a kind, an age or a size, and says how much of each there is.
struct FilterList {
    LargeFilesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
