#pragma once

#include "DuplicatesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// One row for each group of copies.
struct DuplicateGroupTable {
    DuplicatesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
