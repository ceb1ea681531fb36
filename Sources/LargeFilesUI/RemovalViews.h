#pragma once

#include "LargeFilesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct LargeFilesRemovalBar {
    LargeFilesSession& session;
    View body(Context& context) const;
};

/// What goes, and whether the user wants it.
struct LargeFilesRemovalQuestion {
    LargeFilesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
