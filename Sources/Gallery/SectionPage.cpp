#include <SampleSection/SampleHome.h>
#include <SampleSection/SampleSection.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

View sampleSection() {
    static SampleHome home;
    static SampleSession session{std::chrono::milliseconds(300)};
    return SampleSection{session};
}

const GalleryPage page{"Section", sampleSection};

} // namespace

} // namespace norvale
