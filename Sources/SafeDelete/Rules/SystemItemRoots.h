#pragma once

#include "PathRules.h"

#include <string>

namespace norvale {

/// The folders of the system in which apps leave their files. Only what lies directly in one may be removed.
namespace SystemItemRoots {

/// Names below "/Library" and below the user's Library: "Internet Plug-Ins", "Audio/Plug-Ins/HAL".
const PathList& libraryFolderNames();
inline const std::string receiptsPath = "/var/db/receipts";
const PathList& roots();

bool isProtected(const std::string& item, const PathList& roots, const PathList& extraTrees);
bool isRemovable(const std::string& item, const PathList& roots);
bool isDirectChild(const std::string& item, const PathList& roots);

} // namespace SystemItemRoots

} // namespace norvale
