#pragma once

#include "SampleSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct SampleRemovalBar {
    SampleSession& session;
    View body(Context& context) const;
};

/// The one sheet of a removal: the question, the progress, the result.
struct SampleRemovalView {
    SampleSession& session;
    View body(Context& context) const;
};

} // namespace norvale
