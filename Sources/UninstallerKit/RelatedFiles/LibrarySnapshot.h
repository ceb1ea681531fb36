#pragma once

#include "RelatedLocation.h"

#include <LaunchdKit/LaunchdInfo.h>

#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// What lies in one location. Tables are keyed by the entry's name.
struct LocationListing {
    RelatedLocation location;
    std::vector<std::string> entries; ///< sorted, without hidden ones
    std::unordered_map<std::string, LaunchdInfo> launchd;
    std::unordered_map<std::string, std::string> bundleIdentifiers;
    std::unordered_map<std::string, std::string> installPaths;
};

/// What lay in the locations at one moment.
struct LibrarySnapshot {
    std::vector<LocationListing> listings;
    std::vector<std::string> unreadable; ///< folders that are there but can't be listed

    /// For workers.
    static LibrarySnapshot read(const std::vector<RelatedLocation>& locations);
};

} // namespace norvale
