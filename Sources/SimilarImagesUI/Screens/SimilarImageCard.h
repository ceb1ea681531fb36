#pragma once

#include "SimilarImagesSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// A photo of the selected group, with what there is to know before removing it, and its box.
struct SimilarImageCard {
    SimilarImagesSession& session;
    std::shared_ptr<const SimilarImageGroup> group;
    std::shared_ptr<const SimilarImage> image;
    /// A click goes on with the arrow keys.
    std::function<void()> takeKeyboard;
    View body(Context& context) const;
};

} // namespace norvale
