#pragma once

#include "ModuleNotice.h"
#include "Views.h"

namespace norvale {

/// The lines of a notice in a box that scrolls when there are many.
struct ModuleNoticeRowList {
    std::vector<ModuleNoticeRow> rows;
    double maxHeight;
    View body(Context& context) const;
};

} // namespace norvale
