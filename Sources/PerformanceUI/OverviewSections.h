#pragma once

#include "PerformanceSession.h"

#include <CommonUI/Views.h>

/// The parts of the overview, from top to bottom. Those without anything to say take no room.
namespace norvale {

/// What is wrong with the Mac as a whole.
struct WarningsSection {
    std::vector<PerformanceWarning> warnings;
    View body(Context& context) const;
};

/// The apps that strain it; where nobody can tell, those that are open.
struct AppsSection {
    PerformanceSession& session;
    const PerformanceSnapshot& snapshot;
    View body(Context& context) const;
};

/// What starts by itself.
struct StartupSection {
    PerformanceSession& session;
    View body(Context& context) const;
};

/// What macOS does in the background.
struct FeaturesSection {
    PerformanceSession& session;
    View body(Context& context) const;
};

} // namespace norvale
