#pragma once

#include "PathRules.h"

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// Temporary folders of one user, such as "/private/tmp/claude-501/s".
namespace UserTempRoots {

/// Whether the path is one of the templates, which hold "{uid}".
bool isTempRootTemplate(const std::string& path);

/// `tmpFolder` stands for "/private/tmp".
std::string expand(const std::string& pathTemplate, std::uint32_t uid,
                   const std::optional<std::string>& tmpFolder = std::nullopt);
PathList roots(std::uint32_t uid, const std::optional<std::string>& tmpFolder = std::nullopt);

/// Only the running user's own items inside a root may go.
bool isProtected(const std::string& item, const PathList& roots, const PathList& extraTrees);
/// Whether this is where one of the roots really lies. In "/private/tmp" anyone can make folders and links: the root
/// and the folder that holds it must be the running user's own, and no links. Where a sandbox hides that folder, the
/// root alone counts.
bool isRealRoot(const std::string& realRoot, const PathList& roots);

} // namespace UserTempRoots

} // namespace norvale
