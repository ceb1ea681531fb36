#pragma once

#include "DuplicatesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The copies of the selected group, with a box for each that can be removed.
struct DuplicateCopiesView {
    DuplicatesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
