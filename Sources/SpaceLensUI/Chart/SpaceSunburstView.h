#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The open folder as a chart of rings. A click selects, a double click opens, a click in the middle goes up.
struct SpaceSunburstView {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
