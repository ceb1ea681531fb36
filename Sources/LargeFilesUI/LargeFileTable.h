#pragma once

#include "LargeFilesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The found files, with a box for each that can be removed.
struct LargeFileTable {
    LargeFilesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
