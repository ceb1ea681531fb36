#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

struct SimilarImagesHeader {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

/// Sets how alike photos must be.
struct SimilaritySlider {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
