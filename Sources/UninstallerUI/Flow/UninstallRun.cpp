/*
 * Carries out one uninstall as a chain of awaited steps: services stop, open apps are asked to
 * quit, the plan is checked, and only then do the apps move, the Dock change and the history get
 * its record. The steps share `recorder_`, `stopped_` and `quitWait_`, so their order matters.
 * Until the removal starts, a cancelled run turns back by starting the stopped services again. A
 * dry run goes the same way, but only logs services and tiles, and asks no app to quit.
 */
#include "UninstallRun.h"

#include "OpenApps.h"

#include <SafeDelete/ApplicationRoots.h>
#include <SafeDelete/PathRules.h>
#include <SectionKit/DeletionServices.h>
#include <Services/QuitRequest.h>
#include <Text/Lists.h>
#include <UninstallerKit/AppUninstaller.h>
#include <UninstallerKit/LaunchdServiceFinder.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/LogTexts.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

/// Ends when all have quit, or when the task is cancelled.
mac::Task<bool> waitForAll(std::vector<mac::RunningApplication> apps) {
    bool haveQuit = true;
    // The wait stands left of `&&` on purpose. The other way round, one false answer would skip
    // the waits for the remaining apps: with false, then true, both are awaited and the result is
    // false.
    for (const auto& app : apps)
        haveQuit = co_await mac::waitForEnd(app) && haveQuit;
    co_return haveQuit;
}

} // namespace

mac::Task<std::optional<UninstallResult>> UninstallRun::run(std::function<mac::Task<bool>()> isPlanValid) {
    co_await stopServices();
    if (!isDryRun_ && !mac::isCancelled()) co_await quitOpenApps();
    // Asked twice, since the task can be cancelled while the plan is being checked. From
    // `removeApps` on, this method doesn't turn back any more.
    if (!mac::isCancelled() && co_await isPlanValid() && !mac::isCancelled()) co_return co_await removeApps();
    // Awaited all the same, because the new task uses this object, which need not outlive the run.
    co_await mac::start(startServicesAgain()); // a task of its own, which isn't cancelled
    co_return std::nullopt;
}

/// A dry run only names them.
mac::Task<> UninstallRun::stopServices() {
    auto services = co_await mac::onWorker([&] { return LaunchdServiceFinder::services(plan_, environment_.home()); });
    // Returns before a recorder is made, so `recorder_` stays null and `stopped_` empty for the
    // later steps.
    if (isDryRun_) {
        for (const LaunchdService& service : services)
            Log::uninstaller.info(fmt::format("Service WOULD-STOP: {} source={}", service.label, service.source));
        co_return;
    }
    if (mac::isCancelled()) co_return;
    // The Dock tiles go into the planned record, and the recorder exists, before the first service
    // stops. The stopping itself goes through the recorder.
    auto planned = plan_.historyRecord();
    planned.dockTiles = environment_.dockTiles(plan_);
    recorder_ = history_.begin(std::move(planned));
    const auto stopper = environment_.serviceStopper();
    stopped_ = co_await recorder_->stop(std::move(services), stopper);
}

mac::Task<> UninstallRun::startServicesAgain() {
    // One service that did stop is enough. If the run was cancelled earlier, or no stop succeeded,
    // there is nothing to start or log.
    const bool isAnyStopped = std::ranges::any_of(stopped_, [](const ServiceStopOutcome& outcome) {
        return outcome.result.kind == LaunchdActionResult::Kind::done;
    });
    if (!isAnyStopped) co_return;
    Log::uninstaller.info("Uninstall: cancelled; starting stopped services again");
    const auto stopper = environment_.serviceStopper();
    co_await stopper.restartStopped(stopped_);
}

/// Asks each open app once, then waits until all have quit or the user goes on without them.
mac::Task<> UninstallRun::quitOpenApps() {
    const auto open = OpenApps::of(plan_.jobs);
    if (open.empty()) co_return;
    show_(UninstallStage::quittingApps(OpenApps::names(open)));
    Log::uninstaller.info("Uninstall: asking to quit " + mac::joinedTexts(OpenApps::names(open), ", "));
    // A refused request doesn't take the app off the list. It is still waited for, as the user may
    // quit it by hand.
    for (const auto& app : open)
        if (!mac::requestQuit(app))
            Log::uninstaller.info("Uninstall: quit request refused for " + OpenApps::name(app) +
                                  "; waiting for the user");
    // Kept in a member before it is awaited, so that `stopWaiting` can cancel this wait alone. The
    // run then goes on to the plan check and the removal.
    quitWait_ = mac::start(waitForAll(open));
    if (co_await quitWait_) Log::uninstaller.info("Uninstall: all apps quit");
}

mac::Task<UninstallResult> UninstallRun::removeApps() {
    showProgress(0);
    // Tiles and date are both taken before anything moves, while the apps are still in their
    // places.
    auto tiles = environment_.dockTiles(plan_);
    const auto date = mac::now();
    UninstallReport report = co_await moveToTrash();

    const auto stopper = environment_.serviceStopper();
    // Comes after the move, when it is settled which apps have gone. `stopped_` is given away here
    // and must not be read afterwards.
    report.services = co_await stopper.restartStopped(std::move(stopped_));
    tiles = co_await removeFromDock(std::move(tiles), report);
    auto record = report.historyRecord(date);
    if (record && !tiles.empty()) record->dockTiles = std::move(tiles);
    // `finish` uses the recorder only if there is a record, so a dry run, whose recorder is null,
    // must come here without one. Without a record the id is empty, too. The report is moved out
    // only after this, since the record is made from it.
    const auto recordID = history_.finish(recorder_, record);
    co_return UninstallResult{std::move(report), recordID};
}

void UninstallRun::showProgress(std::size_t done) const {
    show_(UninstallStage::runningWith(static_cast<int>(done), static_cast<int>(plan_.jobs.size())));
}

mac::Task<UninstallReport> UninstallRun::moveToTrash() const {
    const std::string& home = environment_.home();
    const AppUninstaller uninstaller{.applicationsDeleter = DeletionServices::makeDeleter(
                                         DeletionScope::Applications{ApplicationRoots::standard(home)}),
                                     .homeDeleter = DeletionServices::makeDeleter(DeletionScope::Home{home}),
                                     .helper = environment_.helperOperations(),
                                     .openAtLogin = OpenAtLogin::appEntries(),
                                     .recorder = recorder_};
    // The running apps are read here, after the wait, so those the user didn't quit are seen as
    // open. Awaiting inside this coroutine also keeps `uninstaller` alive until its task has
    // ended.
    co_return co_await uninstaller.run(plan_, isDryRun_, DeletionServices::runningApps(),
                                       [this](std::size_t done, std::size_t) { showProgress(done); });
}

/// Answers the tiles that are gone.
mac::Task<std::vector<DockTile>> UninstallRun::removeFromDock(std::vector<DockTile> tiles,
                                                              UninstallReport& report) const {
    // Keeps only the tiles of apps whose bundle went. If two apps were planned and one stayed
    // because it was open, the tile of that one stays as well.
    std::erase_if(tiles, [&](const DockTile& tile) {
        return std::ranges::none_of(report.apps, [&](const AppUninstallOutcome& app) {
            return app.bundleRemoved() && isSamePath(app.app.path(), tile.appPath);
        });
    });
    if (tiles.empty()) co_return tiles;

    const auto labels = DockTile::labels(tiles);
    if (isDryRun_) {
        Log::uninstaller.info("Dock WOULD-REMOVE: " + quotedList(labels));
        co_return {};
    }
    // Without access to the Dock the labels go into the report for the user, and the empty answer
    // keeps these tiles from being recorded as removed.
    const auto dock = environment_.dock();
    if (!dock) {
        report.dockLeft = labels;
        Log::uninstaller.info("Dock: left in the Dock (App Store edition): " + quotedList(labels));
        co_return {};
    }
    // From here on `tiles` holds what the Dock answers, not what was asked for. If three were
    // asked for and two went, the report and the record name two.
    tiles = co_await dock->remove(std::move(tiles));
    report.dockRemoved = DockTile::labels(tiles);
    co_return tiles;
}

} // namespace norvale
