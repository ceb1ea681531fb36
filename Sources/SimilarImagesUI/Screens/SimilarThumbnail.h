#pragma once

#include <CommonUI/Views.h>
#include <SimilarImagesKit/ImageThumbnailLoader.h>
#include <SimilarImagesKit/SimilarImage.h>

namespace norvale {

/// A small picture of a photo, in all the room that it gets. It is read while the view is shown.
struct SimilarThumbnail {
    ImageThumbnailLoader& loader;
    std::shared_ptr<const SimilarImage> image;
    int pixels;         ///< of the longer side
    bool fills = false; ///< covers the room, cut at its edges, instead of standing whole inside it
    View body(Context& context) const;
};

} // namespace norvale
