#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The groups, each with its first photos.
struct SimilarGroupList {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
