#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What the search by name found, in place of the open folder.
struct SpaceSearchResultsView {
    SpaceLensSession& session;
    View body(Context& context) const;
};

} // namespace norvale
