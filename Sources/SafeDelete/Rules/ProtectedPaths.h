#pragma once

#include "PathRules.h"

#include <string>

namespace norvale {

/// What stays in a home folder whatever a rule or a scan says.
namespace ProtectedPaths {

/// Relative to the home folder. These folders stay, what is inside them may go.
const PathList& protectedLocations();
/// Relative to the home folder. These folders stay with everything inside them.
const PathList& protectedTrees();

bool isProtected(const std::string& item, const std::string& home, const PathList& extraTrees);

} // namespace ProtectedPaths

} // namespace norvale
