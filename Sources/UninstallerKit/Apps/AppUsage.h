#pragma once

#include <Data/Dates.h>

#include <optional>
#include <string>

namespace norvale::AppUsage {

/// When the user last opened the app; nothing when Spotlight doesn't know.
std::optional<mac::Date> lastUsedDate(const std::string& path);

} // namespace norvale::AppUsage
