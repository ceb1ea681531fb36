#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Narrows the groups to a kind, and says how many there are.
struct SimilarKindList {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
