#pragma once

#include "PathRules.h"

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// Why Disk Anatomy doesn't remove an item.
enum class SpaceLensLock : std::uint8_t {
    outsideUserArea,
    library,
    standardFolder,
    diskRoot,
    hidden,
    application,
    appLibrary,
    insidePackage,
    database,
    timeMachine,
    cloud,
    notRegular,
    privacyProtected, ///< never found here: Disk Anatomy knows it from its scan
};

/// The sentence that explains the lock to the user.
std::string message(SpaceLensLock lock);

namespace SpaceLensLocks {

/// What stands against removing the item, if anything.
std::optional<SpaceLensLock> lock(const std::string& item, const std::string& home);

/// Whether removal is offered: nothing stands against it, and the item really lies in one of the user's own areas.
bool allowsRemoval(const std::string& item, const std::string& home);

bool isProtected(const std::string& item, const std::string& home, const PathList& extraTrees);

} // namespace SpaceLensLocks

namespace SpaceLensRoots {

/// The root for a request that removes the item: the home folder or the volume. Nothing where nothing may be removed.
std::optional<std::string> requestRoot(const std::string& item, const std::string& home);

} // namespace SpaceLensRoots

} // namespace norvale
