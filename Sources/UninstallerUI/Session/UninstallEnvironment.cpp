/*
 * Turns the access that the user has given, and the presence of a helper, into the settings and
 * tools an uninstall works with. Each answer is worked out at the call, so one kept from earlier
 * doesn't follow a later change of access. Where folder grants are needed, the context counts as
 * sandboxed, user services aren't controlled, and there is no Dock editor.
 */
#include "UninstallEnvironment.h"

#include <Services/Bundle.h>
#include <UninstallerKit/DockPreferences.h>

#include <unistd.h>

namespace norvale {

UninstallContext UninstallEnvironment::context() const {
    UninstallContext context{.home = home(),
                             .isSandboxed = access.needsFolderGrants(),
                             .fullDiskAccessDenied = access.fullDiskAccess() == FullDiskAccessState::denied,
                             .ownBundle = mac::Bundle::main().path()};
    // Outside the sandbox the access counts as given, and applicationsAccess() isn't even asked.
    context.hasApplicationsAccess = !context.isSandboxed || access.applicationsAccess() == HomeAccessState::granted;
    // Without a helper the context keeps its default option, which differs from a helper that
    // exists but isn't ready.
    if (helper) context.helper = helper->isHelperReady() ? HelperOption::ready : HelperOption::notReady;
    return context;
}

std::shared_ptr<UninstallHelperOperations> UninstallEnvironment::helperOperations() const {
    return helper ? helper->makeOperations() : nullptr;
}

UninstallServiceStopper UninstallEnvironment::serviceStopper() const {
    return {.control = launchd,
            .helper = helperOperations(),
            .uid = getuid(),
            .controlsUserServices = !access.needsFolderGrants()};
}

std::vector<DockTile> UninstallEnvironment::dockTiles(const UninstallPlan& plan) const {
    std::vector<std::string> apps;
    for (const UninstallJob& job : plan.jobs)
        apps.push_back(job.app.path());
    // Reading works either way: through the editor where there is one, else straight from the
    // preferences under the home folder.
    const auto editable = dock();
    return editable ? editable->editor->tiles(apps) : DockPreferences::readTiles(home(), apps);
}

std::optional<UninstallDock> UninstallEnvironment::dock() const {
    if (access.needsFolderGrants()) return std::nullopt;
    return UninstallDock{std::make_shared<DockPreferences>(getuid(), Launchctl(Log::uninstaller))};
}

} // namespace norvale
