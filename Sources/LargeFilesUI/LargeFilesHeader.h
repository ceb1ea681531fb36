#pragma once

#include "LargeFilesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The head of the results: what was found, where to search, and the way to search again.
struct LargeFilesHeader {
    LargeFilesSession& session;
    View body(Context& context) const;
};

/// Chooses from what size on a file is large.
struct LargeFilesSizePicker {
    LargeFilesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
