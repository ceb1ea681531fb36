#pragma once

#include "DuplicatesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The head of the results: what was found, where to search, and the way to search again.
struct DuplicatesHeader {
    DuplicatesSession& session;
    View body(Context& context) const;
};

/// Chooses from which size on files are compared.
struct DuplicatesSizePicker {
    DuplicatesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
