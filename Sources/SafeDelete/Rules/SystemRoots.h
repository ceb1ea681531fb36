#pragma once

#include "PathRules.h"

#include <optional>
#include <string>

namespace norvale {

/// The system's caches and logs, which the helper cleans.
namespace SystemRoots {

const PathList& removalRoots();
/// Never removed from: the system's own log tool clears it.
inline const std::string unifiedLogStorePath = "/private/var/db/diagnostics";

/// One of the removal roots, or the unified log store.
bool isSystemRoot(const std::string& path);
/// The removal root that the item is in, or is.
std::optional<std::string> removalRoot(const std::string& item);
bool isProtected(const std::string& item, const PathList& extraTrees);
bool isUnifiedLogStore(const std::string& path);

} // namespace SystemRoots

} // namespace norvale
