#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The section's screen.
struct SimilarImagesRootView {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
