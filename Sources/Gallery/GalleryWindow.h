#pragma once

#include <CommonUI/ModulePalette.h>

#include "GalleryPage.h"

namespace norvale {

constexpr Size galleryPageSize{1180, 720};

/// A page as the app would show it: on the backdrop, in a section's colours.
View galleryScreen(const View& content, const ModulePalette& palette);
/// Every page has the colours of another section.
const ModulePalette& galleryPalette(size_t pageNumber);

/// All pages, with switches for the appearance and for reduced motion. Returns when the window was closed.
int runGallery(int argc, char** argv);

} // namespace norvale
