/*
 * Carries out an uninstall in a fixed order: stop the services, ask open apps to quit, remove the
 * files, then restart services where needed and clean the Dock. stopServices leaves its recorder
 * and the stopped services in recorder_ and stoppedServices_, and removeApps takes both out again.
 * A dry run goes the same way but only logs services and Dock tiles and doesn't quit apps.
 * uninstallStage_ follows the steps and becomes finished only when the report is stored.
 */
#include "OpenApps.h"
#include "UninstallerSession.h"

#include <SafeDelete/ApplicationRoots.h>
#include <SectionKit/DeletionServices.h>
#include <Services/QuitRequest.h>
#include <Text/Lists.h>
#include <UninstallerKit/AppUninstaller.h>
#include <UninstallerKit/DockPreferences.h>
#include <UninstallerKit/LaunchdServiceFinder.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/LogTexts.h>
#include <UninstallerKit/UninstallDock.h>

#include <algorithm>
#include <fmt/format.h>
#include <unistd.h>
#include <unordered_set>

namespace norvale {
namespace {

/// Ends when all have quit, or when the task is cancelled.
mac::Task<bool> waitForAll(std::vector<mac::RunningApplication> apps) {
    // The wait stands before haveQuit in the condition, so each app is waited for even after one
    // gave false. The other way round, the first false would skip the rest.
    bool haveQuit = true;
    for (const auto& app : apps)
        haveQuit = co_await mac::waitForEnd(app) && haveQuit;
    co_return haveQuit;
}

std::vector<std::string> labelsOf(const std::vector<DockTile>& tiles) {
    std::vector<std::string> labels;
    std::ranges::transform(tiles, std::back_inserter(labels), &DockTile::label);
    return labels;
}

} // namespace

// Services go first, before their apps are asked to quit. A cancel is checked between the steps,
// so nothing is removed after one that came earlier.
mac::Task<> UninstallerSession::runUninstall(UninstallPlan plan, bool dryRun) {
    co_await stopServices(plan, dryRun);
    if (!dryRun && !mac::isCancelled()) co_await quitOpenApps(plan.jobs);
    if (!mac::isCancelled()) co_await removeApps(std::move(plan), dryRun);
}

/// A dry run only names them.
mac::Task<> UninstallerSession::stopServices(const UninstallPlan& plan, bool dryRun) {
    // Services may still be started: of an uninstall that was killed, or just cancelled.
    co_await catchingUp_;
    if (serviceStarts_ > 0) co_await servicesTask_;
    // The staying identifiers are collected before the worker starts, so the app list isn't read
    // from there. The plan may be passed by reference, as it lives until this wait ends.
    auto services = co_await mac::onWorker([&plan, home = access.homeDirectory, staying = identifiersStaying(plan)] {
        return LaunchdServiceFinder::services(plan, home, staying);
    });
    if (dryRun) {
        for (const LaunchdService& service : services)
            Log::uninstaller.info(fmt::format("Service WOULD-STOP: {} source={}", service.label, service.source));
        co_return;
    }
    // The last chance to leave before anything changes: up to here no service is stopped and no
    // recorder made.
    if (mac::isCancelled()) co_return;
    const auto stopper = serviceStopper();
    // The planned record, with its Dock tiles, goes to the recorder before the first service
    // stops. Services are stopped through the recorder, so it knows of them if the run is cut
    // short.
    auto planned = plan.historyRecord();
    planned.dockTiles = dockTiles(plan.jobs);
    recorder_ = std::make_shared<UninstallRecorder>(historyStore_, std::move(planned));
    // Kept in the session until removeApps restarts what has to run again.
    stoppedServices_ = co_await recorder_->stop(std::move(services), stopper);
}

// Compares paths and not identifiers. With two copies of an app and only one in the plan, the
// identifier still counts as staying because of the other copy. Apps without an identifier are
// left out.
std::vector<std::string> UninstallerSession::identifiersStaying(const UninstallPlan& plan) const {
    std::unordered_set<std::string> leaving;
    for (const UninstallJob& job : plan.jobs)
        leaving.insert(job.app.path());
    std::vector<std::string> identifiers;
    for (const InstalledApp& app : apps())
        if (app.bundleIdentifier && !leaving.contains(app.path())) identifiers.push_back(*app.bundleIdentifier);
    return identifiers;
}

// Made anew for each use, so it follows the current helper and access. Without full access to the
// folders it is told not to control the user's services.
UninstallServiceStopper UninstallerSession::serviceStopper() const {
    return {.control = std::make_shared<Launchctl>(Log::uninstaller),
            .helper = helper ? helper->makeOperations() : nullptr,
            .uid = getuid(),
            .controlsUserServices = !access.needsFolderGrants()};
}

/// Asks each open app once, then waits until all have quit or the user goes on without them.
mac::Task<> UninstallerSession::quitOpenApps(const std::vector<UninstallJob>& jobs) {
    const auto open = OpenApps::of(jobs);
    if (open.empty()) co_return;
    uninstallStage_ = UninstallStage::quittingApps(OpenApps::names(open));
    Log::uninstaller.info("Uninstall: asking to quit " + mac::joinedTexts(OpenApps::names(open), ", "));
    // A refused request is only logged. The app stays in the wait below, since the user can still
    // quit it himself.
    for (const auto& app : open)
        if (!mac::requestQuit(app))
            Log::uninstaller.info("Uninstall: quit request refused for " + OpenApps::name(app) +
                                  "; waiting for the user");
    // Kept as a member so that the wait can be ended from outside. Its result only decides about
    // the log line: runUninstall goes on to the removal either way, unless it was itself
    // cancelled.
    quitWait_ = mac::start(waitForAll(open));
    if (co_await quitWait_) Log::uninstaller.info("Uninstall: all apps quit");
}

mac::Task<> UninstallerSession::removeApps(UninstallPlan plan, bool dryRun) {
    // Counted now, because the plan is moved into the uninstaller below.
    const int appCount = static_cast<int>(plan.jobs.size());
    uninstallStage_ = UninstallStage::runningWith(0, appCount);
    const std::string& home = access.homeDirectory;
    // Taken out of the session, so the next uninstall can't find an old recorder.
    const auto recorder = std::exchange(recorder_, nullptr); // none in a dry run
    const AppUninstaller uninstaller{.applicationsDeleter = DeletionServices::makeDeleter(
                                         DeletionScope::Applications{ApplicationRoots::standard(home)}),
                                     .homeDeleter = DeletionServices::makeDeleter(DeletionScope::Home{home}),
                                     .helper = helper ? helper->makeOperations() : nullptr,
                                     .openAtLogin = OpenAtLogin::appEntries(),
                                     .recorder = recorder};
    // Read before the run, while the plan still has its jobs.
    const auto tiles = dockTiles(plan.jobs);
    const auto date = mac::now();
    // Uses the app count from the start and ignores the second number. After 2 of 5 apps the stage
    // shows 2 and 5.
    const auto noteProgress = [&](std::size_t done, std::size_t) {
        uninstallStage_ = UninstallStage::runningWith(static_cast<int>(done), appCount);
    };
    UninstallReport report =
        co_await uninstaller.run(std::move(plan), dryRun, DeletionServices::runningApps(), noteProgress);

    const auto stopper = serviceStopper();
    // The list is emptied as it is handed over, so no service is restarted twice. This waits for
    // the removal, as a restarted service could otherwise use files that are just being removed.
    report.services = co_await stopper.restartStopped(std::exchange(stoppedServices_, {}));
    const auto removedTiles = co_await removeFromDock(tiles, report);
    auto record = report.historyRecord(date);
    if (record) {
        // The record gets the tiles that really left the Dock, so a put back adds only those.
        // Without any, it keeps what the report gave it.
        if (!removedTiles.empty()) record->dockTiles = removedTiles;
        // Only reached with a record. The recorder is null in a dry run, so such a report must not
        // give one.
        history_ = recorder->finish(*record);
    }
    lastRecordID_ = record ? std::optional(recorder->id()) : std::nullopt;
    uninstallReport_ = std::move(report);
    uninstallStage_ = UninstallStage::finished;
}

// Returns only the tiles that were taken out, for the history. Dry runs and runs without full
// folder access return none, but the log or the report still names them.
mac::Task<std::vector<DockTile>> UninstallerSession::removeFromDock(std::vector<DockTile> tiles,
                                                                    UninstallReport& report) {
    std::unordered_set<std::string> removed;
    for (const AppUninstallOutcome& app : report.apps)
        if (app.bundleRemoved()) removed.insert(app.app.path());
    // A tile stays when its app's bundle wasn't removed. With 3 tiles and 2 bundles gone, 2 tiles
    // go on from here.
    std::erase_if(tiles, [&](const DockTile& tile) { return !removed.contains(tile.appPath); });
    if (tiles.empty()) co_return tiles;

    if (report.dryRun) {
        Log::uninstaller.info("Dock WOULD-REMOVE: " + quotedList(labelsOf(tiles)));
        co_return {};
    }
    if (access.needsFolderGrants()) {
        report.dockLeft = labelsOf(tiles);
        Log::uninstaller.info("Dock: left in the Dock (App Store edition): " + quotedList(report.dockLeft));
        co_return {};
    }
    const UninstallDock dock{std::make_shared<DockPreferences>(getuid(), Launchctl(Log::uninstaller))};
    // The Dock's answer replaces the wish list, so the report and the history both name what it
    // really removed.
    tiles = co_await dock.remove(std::move(tiles));
    report.dockRemoved = labelsOf(tiles);
    co_return tiles;
}

} // namespace norvale
