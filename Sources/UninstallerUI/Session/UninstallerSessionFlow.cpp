/*
 * Leads an uninstall from the check of the app list through the question and the removal to the
 * closing of its result. beginUninstall compares the list with the disk, askToUninstall stores the
 * plan, and confirmUninstall runs that stored plan, so what is carried out is what the user was
 * asked about. uninstallStage_ says which calls have an effect; the others return without doing
 * anything. Cancelling before the removal starts services again that were already stopped.
 */
#include "OpenApps.h"
#include "UninstallerSession.h"

#include <Text/Localized.h>
#include <UninstallerKit/DockPreferences.h>
#include <UninstallerKit/Log.h>
#include <UninstallerKit/UninstallPlanner.h>

#include <algorithm>
#include <fmt/format.h>
#include <unistd.h>

namespace norvale {
namespace {

// One handled outcome or one Finder URL is enough. A dry run never counts, even if its report
// lists three handled outcomes.
bool hasChangedDisk(const UninstallReport& report) {
    const auto outcomes = report.allOutcomes();
    return !report.dryRun && (!report.finderURLs.empty() || std::ranges::any_of(outcomes, [](const auto& outcome) {
        return outcome.result.isHandled();
    }));
}

} // namespace

void UninstallerSession::beginUninstall() {
    if (uninstallStage() != UninstallStage::none || appsToUninstall().empty() || isSizing() || isAnalyzing() ||
        isCheckingFreshness())
        return;
    // Set before the task starts, so a second call during the comparison returns at the top.
    isCheckingFreshness_ = true;
    mac::start([this]() -> mac::Task<> {
        const auto difference = co_await appListDifference();
        // Reset before the tests below, so that each way out of them leaves a new attempt
        // possible.
        isCheckingFreshness_ = false;
        // A scan may have begun meanwhile: without its lists of files, the apps would go without theirs. And what the
        // user puts back from the history may use files of these apps.
        if (!isFreshnessCheckDue() || isSizing() || isAnalyzing() || isHistoryPresented || appsToUninstall().empty())
            co_return;
        if (difference.isUnchanged())
            askToUninstall();
        else
            refreshChangedList(difference);
    });
}

void UninstallerSession::refreshChangedList(const AppListDifference& difference) {
    Log::uninstaller.info(fmt::format("Uninstall: app list changed since the scan (added {}, removed {}); rescanning",
                                      difference.added, difference.removed));
    listChangedNotice_ = true;
    attentionNotice = ModuleNoticeText{
        .title = mac::localized("The app list changed"),
        .message = mac::localized(
            "Apps were added or removed since the last scan, so the list was refreshed. Nothing was uninstalled. Check "
            "your selection, then uninstall again.")};
    scan();
}

void UninstallerSession::askToUninstall() {
    listChangedNotice_ = false;
    UninstallPlan plan = makeUninstallPlan();
    // The names of open apps and the Dock labels are read from the plan before it is moved into
    // pendingPlan_; after that the local plan is no longer usable.
    pendingRunningNames_ = OpenApps::names(OpenApps::of(plan.jobs));
    std::vector<std::string> labels;
    std::ranges::transform(dockTiles(plan.jobs), std::back_inserter(labels), &DockTile::label);
    pendingDockNames_ = std::move(labels);
    pendingPlan_ = std::move(plan);
    // Set last, so that the plan and the names are in place when the stage says that the question
    // is open.
    uninstallStage_ = UninstallStage::confirming;
}

UninstallPlan UninstallerSession::makeUninstallPlan() const {
    const UninstallContext context = uninstallContext();
    std::vector<UninstallPlanner::Selection> selections;
    for (const InstalledApp& app : appsToUninstall()) {
        UninstallPlanner::Selection chosen{.app = app};
        // What the scan found takes precedence, and the bundle identifier is only the fallback. An
        // app with neither is still planned, with no identifiers.
        if (const auto found = findings().identifiers.find(app.path()); found != findings().identifiers.end())
            chosen.identifiers = found->second;
        else if (app.bundleIdentifier)
            chosen.identifiers = {*app.bundleIdentifier};
        if (const auto size = findings().appSizes.find(app.path()); size != findings().appSizes.end())
            chosen.appBytes = size->second;
        // Only chosen items get into the plan, each with its size by path; one that wasn't
        // measured is entered with 0 bytes.
        for (const RelatedItem& item : relatedItems(app)) {
            if (!isItemChosen(item, context)) continue;
            chosen.items.push_back(item);
            chosen.itemBytes[item.path()] = findings().itemBytes(item);
        }
        selections.push_back(std::move(chosen));
    }
    return UninstallPlanner::plan(selections, context);
}

/// The App Store edition may only read the Dock's list.
std::vector<DockTile> UninstallerSession::dockTiles(const std::vector<UninstallJob>& jobs) const {
    std::vector<std::string> paths;
    for (const UninstallJob& job : jobs)
        paths.push_back(job.app.path());
    if (access.needsFolderGrants()) return DockPreferences::readTiles(access.homeDirectory, paths);
    return DockPreferences(getuid(), Launchctl(Log::uninstaller)).tiles(paths);
}

void UninstallerSession::confirmUninstall(bool dryRun) {
    if (uninstallStage() != UninstallStage::confirming || !pendingPlan()) return;
    // A cancelled task that is still winding down doesn't block a new confirmation, but one at
    // work does, so two runs aren't started side by side.
    if (!uninstallTask_.isFinished() && !uninstallTask_.isCancelled())
        return; // a dry run that still looks for services
    // A dry run leaves the stage at `confirming`, so the question stays open and the real
    // uninstall can follow from it.
    if (!dryRun) uninstallStage_ = UninstallStage::stopping;
    uninstallTask_ = mac::start(runUninstall(*pendingPlan(), dryRun));
}

void UninstallerSession::cancelUninstall() {
    const UninstallStage& stage = uninstallStage();
    if (stage == UninstallStage::none || stage == UninstallStage::finished) return;
    uninstallTask_.cancel();
    // Once files are being removed, the task is only asked to stop. Stage and plan stay, as the
    // work done so far still needs its result.
    if (stage == UninstallStage::running) return Log::uninstaller.info("Uninstall: cancel requested");
    // Before the removal, everything is taken back at once: the wait for apps to quit ends, the
    // plan is dropped and the stage returns to `none`.
    quitWait_.cancel();
    pendingPlan_ = std::nullopt;
    uninstallStage_ = UninstallStage::none;
    Log::uninstaller.info("Uninstall: cancelled before removal");
    // Raised before the task starts and lowered at its end, so there is no gap in which the
    // restart goes unnoticed. A count and not a flag, because cancels can overlap: two make 2, and
    // the first to end leaves 1.
    serviceStarts_ = serviceStarts_ + 1;
    servicesTask_ = mac::start(startServicesAfterCancel(uninstallTask_));
}

/// The app doesn't quit before this has ended, and no other uninstall begins its work.
mac::Task<> UninstallerSession::startServicesAfterCancel(mac::TaskHandle<> cancelled) {
    // The cancelled run may still be recording stopped services, so the list is taken only after
    // it has ended.
    if (!cancelled.isFinished()) co_await cancelled;
    // Taken out of the session, so a later cancel doesn't start the same services again.
    const auto stopped = std::exchange(stoppedServices_, {});
    const auto recorder = std::exchange(recorder_, nullptr); // needed until they run again
    // If no stop succeeded, there is nothing to start. One success is enough to hand over the
    // whole list, failed stops included.
    if (std::ranges::any_of(stopped, [](const ServiceStopOutcome& outcome) {
            return outcome.result.kind == LaunchdActionResult::Kind::done;
        })) {
        Log::uninstaller.info("Uninstall: cancelled; starting stopped services again");
        const auto stopper = serviceStopper();
        co_await stopper.restartStopped(stopped);
    }
    serviceStarts_ = serviceStarts_ - 1;
}

void UninstallerSession::continueWithoutQuitting() {
    // Ends only the wait for open apps, not the uninstall task, which can then go on with these
    // apps still running.
    if (uninstallStage() != UninstallStage::quitting) return;
    Log::uninstaller.info("Uninstall: continuing without waiting for open apps");
    quitWait_.cancel();
}

void UninstallerSession::dismissUninstallResult() {
    if (uninstallStage() != UninstallStage::finished || isRestoring()) return;
    uninstallStage_ = UninstallStage::none;
    pendingPlan_ = std::nullopt;
    // After a dry run, or when nothing was handled, the lists still hold: marks and item choices
    // are kept for another try, and no scan is needed.
    if (!uninstallReport() || !hasChangedDisk(*uninstallReport())) return;
    // Marks and choices refer to files that may be gone now, so they are emptied before the new
    // scan.
    markedApps_ = UninstallRules::AppPaths();
    itemChoices_ = std::map<std::string, bool>();
    scan();
}

} // namespace norvale
