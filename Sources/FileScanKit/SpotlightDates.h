#pragma once

#include <Data/Dates.h>
#include <optional>
#include <string>

namespace norvale {

struct SpotlightDates {
    /// When the user last opened the file; nothing when Spotlight doesn't know.
    static std::optional<mac::Date> lastUsedDate(const std::string& path);

    SpotlightDates() = delete;
};

} // namespace norvale
