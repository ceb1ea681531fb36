/*
 * Picks the colour of an arc from what it stands for, its mark, its family and its ring. Normal
 * and highlighted colours come from the same function and differ only in the opacity that is
 * added.
 */
#include "SunburstColors.h"

#include <algorithm>
#include <array>

namespace norvale {

namespace {

/// Neighbours differ clearly, and none looks like the colour of checked items.
constexpr std::array families = {
    Color{0x007AFF, 0x0A84FF}, // blue
    Color{0xAF52DE, 0xBF5AF2}, // purple
    Color{0x00B8D9, 0x40C8E0}, // teal
    Color{0xFF9500, 0xFF9F0A}, // orange
    Color{0xFFCC00, 0xFFD60A}, // yellow
    Color{0x28CD41, 0x32D74B}, // green
    Color{0x5856D6, 0x5E5CE6}, // indigo
    Color{0x00C7BE, 0x63E6E2}, // mint
    Color{0x55BEF0, 0x5AC8F5}, // cyan
    Color{0xA2845E, 0xAC8E68}, // brown
};
constexpr Color marked{0xFF2D55, 0xFF375F};
constexpr std::array ringOpacities = {1.0, 0.78, 0.6, 0.46, 0.36};

// The grey cases come first because the other items of the first ring have family -1, which is no
// place in the table. Depths start at 1; rings past the fifth keep its 0.36, and family 10 begins
// again with the first colour.
Color shade(const SunburstSegment& segment, bool isMarked, double boost) {
    if (std::holds_alternative<OtherItems>(segment.content)) return Color::gray.opacity(0.3 + boost);
    if (std::holds_alternative<UnscannedSpace>(segment.content)) return Color::gray.opacity(0.55 + boost);
    const auto ring = std::min<std::size_t>(static_cast<std::size_t>(segment.depth), ringOpacities.size()) - 1;
    const Color color = isMarked ? marked : families[static_cast<std::size_t>(segment.family) % families.size()];
    return color.opacity(std::min(ringOpacities[ring] + boost, 1.0));
}

} // namespace

Color SunburstColors::fill(const SunburstSegment& segment, bool isMarked) { return shade(segment, isMarked, 0); }

Color SunburstColors::highlighted(const SunburstSegment& segment, bool isMarked) {
    return shade(segment, isMarked, 0.25);
}

} // namespace norvale
