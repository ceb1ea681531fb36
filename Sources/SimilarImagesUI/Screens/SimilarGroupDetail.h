#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The photos of the selected group, to compare them.
struct SimilarGroupDetail {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
