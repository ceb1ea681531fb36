#pragma once

#include "SampleSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The found files, with a box for each.
struct SampleTable {
    SampleSession& session;
    View body(Context& context) const;
};

} // namespace norvale
