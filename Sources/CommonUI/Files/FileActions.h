#pragma once

#include "Views.h"

#include <optional>
#include <set>
#include <string>

/// What a user can do with listed files outside of the app, and how their rows show them.
namespace norvale::FileActions {

/// Selects the files in the Finder.
void reveal(const std::set<std::string>& paths);
/// One path a line.
void copyPaths(const std::set<std::string>& paths);

/// The icon of a kind of files, in all the room that it gets. Kinds that nobody knows have a plain one.
View typeIcon(const std::optional<std::string>& typeIdentifier);

/// The folder of a file as a row shows it: "Documents › Work" within the home folder, elsewhere its path.
std::string folderBreadcrumb(const std::string& path, const std::string& home);

} // namespace norvale::FileActions
