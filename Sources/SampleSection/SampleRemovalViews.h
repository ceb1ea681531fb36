#pragma once

#include "SampleSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct SampleRemovalBar {
    SampleSession& session;
    View body(Context& context) const;
};

/// What goes, and whether the user wants it.
struct SampleRemovalQuestion {
    SampleSession& session;
    View body(Context& context) const;
};

} // namespace norvale
