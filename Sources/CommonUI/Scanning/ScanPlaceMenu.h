#pragma once

#include "Views.h"
#include <SectionKit/ScanPlaces.h>

namespace norvale {

/// Chooses where to search.
struct ScanPlaceMenu {
    ScanPlaces& places;
    /// The tooltip; empty for "Where to search".
    std::string help = {};
    View body(Context& context) const;
};

} // namespace norvale
