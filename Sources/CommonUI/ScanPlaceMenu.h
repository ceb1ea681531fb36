#pragma once

#include "ScanPlaces.h"
#include "Views.h"

namespace norvale {

/// Chooses where to search.
struct ScanPlaceMenu {
    ScanPlaces& places;
    View body(Context& context) const;
};

} // namespace norvale
