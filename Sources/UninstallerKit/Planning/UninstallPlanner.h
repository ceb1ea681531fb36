#pragma once

#include "RelatedItem.h"
#include "UninstallContext.h"
#include "UninstallPlan.h"

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale::UninstallPlanner {

/// An app that the user marked, with the files that are to go with it.
struct Selection {
    InstalledApp app;
    std::vector<std::string> identifiers; ///< of the app and of what it carries inside
    std::vector<RelatedItem> items;
    std::int64_t appBytes = 0;
    std::unordered_map<std::string, std::int64_t> itemBytes; ///< by path
};

/// Leaves out what the rules lock. Touches no file.
UninstallPlan plan(const std::vector<Selection>& selections, const UninstallContext& context);

} // namespace norvale::UninstallPlanner
