#pragma once

#include "AppWhereabouts.h"
#include "InstalledApp.h"
#include "LeftoverGroup.h"
#include "RelatedFileFinder.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// Whose each file in the Library folders is.
struct LibraryAnalysis {
    RelatedFiles related;
    std::vector<std::string> unreadableLocations;
    std::unordered_map<std::string, std::vector<std::string>> identifiers; ///< by the app's path
    std::vector<LeftoverGroup> leftovers;

    /// For workers.
    static LibraryAnalysis of(const std::vector<InstalledApp>& apps, const AppWhereabouts& whereabouts);
};

} // namespace norvale
