#pragma once

#include "Views.h"
#include <SectionKit/TrashHistoryModel.h>

namespace norvale {

/// The Recently Removed sheet: what a section moved to the Trash, each entry with the way back.
struct TrashHistoryView {
    TrashHistoryModel& model;
    std::function<void()> close;
    View body(Context& context) const;
};

} // namespace norvale
