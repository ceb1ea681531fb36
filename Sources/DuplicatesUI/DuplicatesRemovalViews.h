#pragma once

#include "DuplicatesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct DuplicatesRemovalBar {
    DuplicatesSession& session;
    View body(Context& context) const;
};

/// The one sheet of a removal: the question, the progress, the result.
struct DuplicatesRemovalFlowView {
    DuplicatesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
