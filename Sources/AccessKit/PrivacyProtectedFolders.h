#pragma once

#include "FullDiskAccess.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

/// Folders of the user's home that scans leave out without Full Disk Access.
namespace norvale::PrivacyProtectedFolders {

std::set<std::string> pathsToSkip(const std::string& home, FullDiskAccessState state);

/// A sentence that names the folders that a scan has left out; nothing when it left out none.
std::optional<std::string> notScannedMessage(const std::vector<std::string>& skippedPaths, const std::string& home);

} // namespace norvale::PrivacyProtectedFolders
