#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string_view>

namespace mac {

/// The beginning of a text's place in the Finder's order, as a number: where the keys of two texts differ, the texts
/// stand in the order of their keys; where they are equal, `compareLikeFinder` decides.
struct FinderKey {
    std::uint64_t high = 0, low = 0;
    auto operator<=>(const FinderKey&) const = default;
};

/// Many times faster than comparing texts, but made for Latin letters without and with accents only: nothing for other
/// texts.
std::optional<FinderKey> quickFinderKey(std::string_view text);

} // namespace mac
