#pragma once

#include <CommonUI/Views.h>
#include <Data/Dates.h>

namespace norvale {

/// How long something has been going on: "0:07", "1:02:03". Counts by itself.
struct RunningTime {
    Date start;
    View body(Context& context) const;

    static std::string text(std::chrono::nanoseconds duration);
};

} // namespace norvale
