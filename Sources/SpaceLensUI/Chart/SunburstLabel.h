#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Tells about the arc under the pointer, else about the open folder, in the middle of the chart.
struct SunburstLabel {
    static constexpr double leastWidth = 64;

    const SpaceLensSession& session;
    std::optional<std::size_t> hovered;
    double width;
    View body(Context& context) const;
};

/// The same in one line, for charts whose middle is too small.
struct SunburstCaption {
    const SpaceLensSession& session;
    std::optional<std::size_t> hovered;
    View body(Context& context) const;
};

} // namespace norvale
