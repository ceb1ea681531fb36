#pragma once

#include "PathRules.h"

#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// Which of the user's documents may be removed: ordinary files in the user's own areas.
namespace UserFileRules {

/// Scans don't enter folders of these names, and nothing below them is removed.
const PathList& skippedFolderNames();

/// Whether an item may be put back to this place. Any folder above it but a package could be chosen for a search, and
/// what lies in it be removed, also in a hidden one.
bool canRemove(const std::string& item, const std::string& home);
bool isProtected(const std::string& item, const PathList& roots, const std::string& home, const PathList& extraTrees);
bool isDatabaseFile(std::string_view name);

} // namespace UserFileRules

namespace UserFileRoots {

/// Whether a folder, given by its real path, is the user's own: in the home folder outside its Library, or on another
/// volume.
bool isUserArea(const std::string& realFolder, const std::string& home);

/// What removing the item is confined to: the home folder, or the root folder of its volume in "/Volumes". Nothing for
/// that folder itself and everywhere else.
std::optional<std::string> areaOf(const std::string& item, const std::string& home);

/// What removing files is confined to that a search of this folder found. Of a search that went beyond the home folder,
/// such as one of the whole disk, only what lies in there is the user's own.
std::string removalRoot(const std::string& searched, const std::string& home);

} // namespace UserFileRoots

} // namespace norvale
