#pragma once

#include "SpaceSelection.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

struct SpaceSearchResult {
    std::string query;                   ///< without blanks at its ends
    std::vector<SpaceSelection> matches; ///< the largest ones, largest first
    std::int64_t totalCount = 0;         ///< of all matches
};

/// Finds items by a part of their name. Case and accents don't count. What lies in a package isn't found, but the
/// package itself is.
namespace SpaceSearch {

inline constexpr std::size_t defaultLimit = 500;

/// For workers; uses several. Nothing when the current task is cancelled.
std::optional<SpaceSearchResult> search(std::string_view text, const DiskTree& tree, std::size_t limit = defaultLimit);

} // namespace SpaceSearch

} // namespace norvale
