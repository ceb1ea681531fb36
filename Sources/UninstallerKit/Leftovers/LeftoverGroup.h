#pragma once

#include "RelatedItem.h"

#include <Data/Dates.h>

#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// What an app left behind that is no longer installed.
struct LeftoverGroup {
    std::string id; ///< "com.example.tool"
    std::vector<RelatedItem> items;
    std::optional<mac::Date> lastModified;
    std::optional<std::string> relatedApp; ///< "Same developer as Longhand"

    /// Changed in the last 30 days.
    bool isRecent(mac::Date now) const;

    bool operator==(const LeftoverGroup&) const = default;
};

} // namespace norvale
