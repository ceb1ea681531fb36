#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// How much is checked, and the way to the Trash.
struct SimilarImagesRemovalBar {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

/// The one sheet of a removal: the question, the progress, the result.
struct SimilarImagesRemovalFlowView {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
