#pragma once

#include "RelatedCategory.h"

#include <cstdint>
#include <string>
#include <vector>

namespace norvale {

/// What may tie a file to an app.
enum class MatchKind : std::uint8_t { bundleID, name, appGroup, crashReport, launchd, pluginBundle, receipt };

/// A folder in which apps leave files.
struct RelatedLocation {
    RelatedCategory category{};
    std::string directory; ///< its path
    std::vector<MatchKind> kinds;
    bool isSystem = false; ///< whether removing its items takes an administrator's rights

    bool allows(MatchKind kind) const;
    bool operator==(const RelatedLocation&) const = default;
};

namespace RelatedLocations {

/// Every such folder of a user and of the system. Asks no disk.
std::vector<RelatedLocation> all(const std::string& home, const std::string& root = "/");

} // namespace RelatedLocations

} // namespace norvale
