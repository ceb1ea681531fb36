#pragma once

#include "InstalledApp.h"
#include "RelatedItem.h"
#include "UninstallContext.h"
#include "UninstallLocks.h"

#include <optional>
#include <string>
#include <unordered_set>

/// What may be removed, and why not. Asks no disk. `selectedApps` are the paths of the apps marked for removal.
namespace norvale::UninstallRules {

using AppPaths = std::unordered_set<std::string>;

std::optional<AppLock> appLock(const InstalledApp& app, const UninstallContext& context);
std::optional<ItemLock> itemLock(const RelatedItem& item, const AppPaths& selectedApps,
                                 const UninstallContext& context);

/// Whether the app can be marked: it can go, or at least its files can.
bool allowsFileRemoval(const InstalledApp& app, const UninstallContext& context);
/// Whether the file can go, if only by the user's own hand in the Finder.
bool isItemRemovable(const RelatedItem& item, const AppPaths& selectedApps, const UninstallContext& context);
/// Whether a file with this lock is left for the user to move in the Finder.
bool leavesForFinder(const std::optional<ItemLock>& lock, const UninstallContext& context);

} // namespace norvale::UninstallRules
