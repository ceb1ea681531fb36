#pragma once

#include "LargeFilesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct LargeFilesRemovalBar {
    LargeFilesSession& session;
    View body(Context& context) const;
};

/// The one sheet of a removal: the question, the progress, the result.
struct RemovalFlowView {
    LargeFilesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
