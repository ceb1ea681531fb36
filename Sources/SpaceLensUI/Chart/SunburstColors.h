#pragma once

#include <CommonUI/Views.h>
#include <SpaceLensKit/SunburstLayout.h>

/// The colours of the chart: one for each large child of the open folder, paler from ring to ring.
namespace norvale::SunburstColors {

Color fill(const SunburstSegment& segment, bool isMarked);
/// The same with the pointer on it.
Color highlighted(const SunburstSegment& segment, bool isMarked);

} // namespace norvale::SunburstColors
