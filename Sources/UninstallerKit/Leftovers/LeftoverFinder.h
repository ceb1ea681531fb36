#pragma once

#include "LeftoverGroup.h"
#include "LibrarySnapshot.h"

#include <functional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace norvale {

/// What an installed app is called and which identifiers it has.
struct InstalledIdentity {
    std::string name;
    std::vector<std::string> identifiers;
};

namespace LeftoverFinder {

/// Whether an app with this identifier is anywhere on the Mac. Asked on the calling thread.
using InstalledCheck = std::function<bool(const std::string& identifier)>;

/// Files that carry the identifier of an app that is gone, grouped by it. `claimedPaths` are the files of installed
/// apps. For workers.
std::vector<LeftoverGroup> find(const LibrarySnapshot& snapshot, const std::unordered_set<std::string>& claimedPaths,
                                const std::vector<InstalledIdentity>& installed,
                                const std::vector<std::string>& ownIdentifiers, const InstalledCheck& isInstalled);

/// Whether an app has come that may own one of the group's files.
bool isInstalledAgain(const LeftoverGroup& group, const InstalledCheck& isInstalled);

/// "a.b.c": "a.b.c", "a.b".
std::vector<std::string> identifierPrefixes(std::string_view identifier);

} // namespace LeftoverFinder

} // namespace norvale
