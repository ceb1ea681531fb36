/*
 * Adds the sample section to the gallery, shown through its own root view.
 */
#include <SampleSection/SampleHome.h>
#include <SampleSection/SampleRootView.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

View sampleSection() {
    // All three are made when the page is first shown and kept from then on. The order matters:
    // session is given access, which must exist before it and is destroyed after it.
    static SampleHome home;
    static AccessStore access(Edition::direct);
    static SampleSession session(access);
    return SampleRootView{session};
}

const GalleryPage page{"Section", sampleSection};

} // namespace

} // namespace norvale
