#pragma once

#include "PathRules.h"

#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// A folder that holds apps.
struct ApplicationRoot {
    std::string url;
    int maxDepth = 1; ///< how many components below `url` an app may lie, its own name included

    bool operator==(const ApplicationRoot&) const = default;
};

/// Which apps may be removed.
namespace ApplicationRoots {

using Roots = std::vector<ApplicationRoot>;

/// "/Applications" and the home folder's "Applications".
Roots standard(const std::string& home);

/// The first root that the item is strictly inside.
std::optional<ApplicationRoot> root(const std::string& item, const Roots& roots);

/// Only whole apps that the system doesn't protect may go, and none inside another app.
bool isProtected(const std::string& item, const Roots& roots, const PathList& extraTrees);
bool isRemovableApp(const std::string& item, const Roots& roots);

} // namespace ApplicationRoots

} // namespace norvale
