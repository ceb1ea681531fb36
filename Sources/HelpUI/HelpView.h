#pragma once

#include "HelpModel.h"

namespace norvale {

/// The help window: the topics, and the one that is selected.
struct HelpView {
    HelpModel& model;
    View body(Context& context) const;
};

} // namespace norvale
