#pragma once

#include "AppProfile.h"
#include "LibrarySnapshot.h"
#include "RelatedItem.h"

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// The files of each app by the app's path. An app without any is missing.
using RelatedFiles = std::unordered_map<std::string, std::vector<RelatedItem>>;

/// The paths of all apps with an identifier, wherever on the Mac they lie, but for those in a Trash.
using AppLookup = std::function<std::vector<std::string>(const std::string& identifier)>;

namespace RelatedFileFinder {

/// Tells whose each entry of the snapshot is. Files of apps that have no profile are nobody's: `appsWithIdentifier` is
/// asked for these. Lists only folders that an app has by its name alone, as other apps may keep files in them.
RelatedFiles find(const std::vector<AppProfile>& profiles, const LibrarySnapshot& snapshot,
                  const AppLookup& appsWithIdentifier);

} // namespace RelatedFileFinder

} // namespace norvale
