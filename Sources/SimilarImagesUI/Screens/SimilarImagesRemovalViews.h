#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// How much is checked, and the way to the Trash.
struct SimilarImagesRemovalBar {
    SimilarImagesSession& session;
    View body(Context& context) const;
};

/// What goes, and whether the user wants it.
struct SimilarImagesRemovalQuestion {
    static constexpr double sheetWidth = 600;
    SimilarImagesSession& session;
    View body(Context& context) const;
};

} // namespace norvale
