/*
 * Draws the start screen of the Similar Images section from a symbol, a localized title and one
 * localized sentence, without reading the context.
 */
#include "SimilarImagesRootView.h"

#include <CommonUI/ModuleStartScreen.h>
#include <Text/Localized.h>

namespace norvale {

View SimilarImagesRootView::body(Context&) const {
    return ModuleStartScreen{"photo.stack",
                             localized("Similar Images"),
                             localized("Norvale looks at your photos on this Mac and groups the ones that look alike."),
                             {}};
}

} // namespace norvale
