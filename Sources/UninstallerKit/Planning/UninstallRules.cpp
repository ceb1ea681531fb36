/*
 * Answers from values already at hand whether an app or a file may go, giving a lock that says why
 * not, or nothing. The tests run in a fixed order and the first that holds gives the answer.
 * appLock and itemLock decide; the other functions read their locks and forgive those that still
 * leave the user a way.
 */
#include "UninstallRules.h"

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>

#include <algorithm>

namespace norvale {

std::optional<AppLock> UninstallRules::appLock(const InstalledApp& app, const UninstallContext& context) {
    auto path = standardizedPath(app.url);
    // Holds also when this app lies inside the one to be removed. It is tested first, so that no
    // helper or access grant lifts it.
    if (isSameOrInside(standardizedPath(context.ownBundle), path)) return AppLock::thisApp;
    if (app.ownership == AppOwnership::needsAdmin) {
        if (context.helper == HelperOption::notReady) return AppLock::needsHelper;
        // Even when the helper is neither unready nor unavailable, an app that needs an
        // administrator must lie inside /Applications.
        if (context.helper == HelperOption::unavailable || !isStrictlyInside(path, "/Applications"))
            return AppLock::needsAdmin;
    }
    if (!context.isSandboxed || context.hasApplicationsAccess) return std::nullopt;
    // The user's own folder of apps lies in the home folder, which is granted on its own.
    if (isStrictlyInside(path, standardizedPath(mac::joined(context.home, "Applications")))) return std::nullopt;
    return AppLock::needsApplicationsAccess;
}

std::optional<ItemLock> UninstallRules::itemLock(const RelatedItem& item, const AppPaths& selectedApps,
                                                 const UninstallContext& context) {
    auto isSelected = [&](const std::string& app) { return selectedApps.contains(app); };
    // Comes first, so that a shared system item stays locked: leavesForFinder forgives the system
    // lock but not this one. If A and B share an item and only A is selected, it is locked; with
    // both selected, or with no sharers, the next tests decide.
    if (!std::ranges::all_of(item.sharedWithAppPaths, isSelected)) return ItemLock(ItemLock::shared, item.sharedWith);
    if (item.isSystem && context.helper == HelperOption::unavailable) return ItemLock::system;
    if (item.isSystem && context.helper == HelperOption::notReady) return ItemLock::needsHelper;
    bool isContainer =
        item.category == RelatedCategory::containers || item.category == RelatedCategory::groupContainers;
    if (context.fullDiskAccessDenied && isContainer) return ItemLock::needsFullDiskAccess;
    return std::nullopt;
}

bool UninstallRules::allowsFileRemoval(const InstalledApp& app, const UninstallContext& context) {
    auto lock = appLock(app, context);
    return !lock || norvale::allowsFileRemoval(*lock);
}

bool UninstallRules::isItemRemovable(const RelatedItem& item, const AppPaths& selectedApps,
                                     const UninstallContext& context) {
    auto lock = itemLock(item, selectedApps, context);
    return !lock || leavesForFinder(lock, context);
}

bool UninstallRules::leavesForFinder(const std::optional<ItemLock>& lock, const UninstallContext& context) {
    return context.isSandboxed && lock &&
           (lock->kind == ItemLock::system || lock->kind == ItemLock::needsFullDiskAccess);
}

} // namespace norvale
