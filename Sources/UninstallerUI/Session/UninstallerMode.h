#pragma once

#include <cstdint>
#include <string>

namespace norvale {

/// What the section shows.
enum class UninstallerMode : std::uint8_t { apps, leftovers };

/// Which apps the table shows.
enum class SourceFilter : std::uint8_t { all, appStore, other };

/// "All"
std::string title(SourceFilter filter);

} // namespace norvale
