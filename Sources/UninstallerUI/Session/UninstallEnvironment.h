#pragma once

#include <AccessKit/AccessStore.h>
#include <LaunchdKit/Launchctl.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/UninstallContext.h>
#include <UninstallerKit/UninstallDock.h>
#include <UninstallerKit/UninstallHelper.h>
#include <UninstallerKit/UninstallPlan.h>
#include <UninstallerKit/UninstallServiceStopper.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// What the user allows the section now, and the means that this gives it.
struct UninstallEnvironment {
    AccessStore& access;
    UninstallHelperProvider* helper; ///< null in the App Store edition
    std::shared_ptr<LaunchdControlling> launchd = std::make_shared<Launchctl>(Log::uninstaller);

    const std::string& home() const { return access.homeDirectory; }
    UninstallContext context() const;
    /// Null when the helper can't take part.
    std::shared_ptr<UninstallHelperOperations> helperOperations() const;
    UninstallServiceStopper serviceStopper() const;

    /// The places of the apps in the Dock.
    std::vector<DockTile> dockTiles(const UninstallPlan& plan) const;
    /// Nothing in the App Store edition, which may only read the Dock's list.
    std::optional<UninstallDock> dock() const;
};

} // namespace norvale
