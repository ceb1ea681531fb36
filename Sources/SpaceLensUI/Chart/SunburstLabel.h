#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What stands in the middle of the chart: the arc under the pointer, else the open folder.
struct SunburstLabel {
    const SpaceLensSession& session;
    std::optional<std::size_t> hovered;
    double width;
    View body(Context& context) const;
};

} // namespace norvale
