/*
 * Runs an uninstall plan from start to report. Each job goes through an AppRemoval in turn, and
 * its outcome is added to the report. Files shared by several apps wait until all jobs are
 * through, because DoneApps reads from the report which apps have gone. The paths left for the
 * Finder are worked out last from the same outcomes. Once a cancellation is seen, the remaining
 * jobs get a cancelled outcome and no shared file is moved.
 */
#include "AppUninstaller.h"

#include "AppRemoval.h"
#include "Log.h"
#include "LogTexts.h"
#include "TrashMover.h"

#include <Tasks/ContinuousClock.h>

#include <algorithm>
#include <fmt/format.h>
#include <unordered_set>

namespace norvale {
namespace {

/// Of an app that was never begun.
AppUninstallOutcome cancelled(const UninstallJob& job) {
    return {.app = job.app,
            .bundle = {job.bundleRequest, SkipReason::cancelled, {}},
            .notAttempted = job.itemRequests.size()};
}

/// Whether all apps of a shared file are done.
class DoneApps {
public:
    // Copies the paths at this moment, so it has to be built after the last app's outcome is in
    // the report. An app added later would count as not done.
    explicit DoneApps(const UninstallReport& report) {
        for (const AppUninstallOutcome& app : report.apps)
            if (app.bundleHandled()) paths_.insert(app.app.path());
    }
    // One app that isn't done is enough to answer no: a file of A and B stays if only A has gone.
    // An empty list answers yes.
    bool include(const std::vector<std::string>& apps) const {
        return std::ranges::all_of(apps, [&](const std::string& app) { return paths_.contains(app); });
    }

private:
    std::unordered_set<std::string> paths_;
};

mac::Task<> removeShared(const UninstallPlan& plan, const SafeDeleter& homeDeleter, const TrashMover& mover,
                         UninstallReport& report) {
    const DoneApps done(report);
    std::vector<SharedRemoval> own, system;
    for (const SharedRemoval& removal : plan.shared)
        if (!report.wasCancelled && done.include(removal.appPaths))
            (removal.viaHelper ? system : own).push_back(removal);
    // Whatever went into neither list was held back. Of 5 shared files with 2 in own and 1 in
    // system, 2 were not attempted; after a cancellation it is all 5.
    report.sharedNotAttempted = plan.shared.size() - own.size() - system.size();

    auto requestsOf = [](const std::vector<SharedRemoval>& removals) {
        std::vector<DeletionRequest> requests;
        std::ranges::transform(removals, std::back_inserter(requests), &SharedRemoval::request);
        return requests;
    };
    // Outcomes are matched to removals by index, so the mover has to answer in the order of the
    // requests. The smaller of the two sizes bounds the loop, as a shorter answer would otherwise
    // be read past its end.
    auto add = [&](const std::vector<SharedRemoval>& removals, std::vector<DeletionOutcome> outcomes) {
        for (std::size_t i = 0; i < std::min(removals.size(), outcomes.size()); ++i)
            report.shared.push_back({std::move(outcomes[i]), removals[i].appPaths});
    };
    add(own, co_await mover.move(homeDeleter, requestsOf(own)));
    add(system, co_await mover.moveViaHelper(requestsOf(system)));
}

// Lists bundles that were kept, then the plan's Finder items whose apps are all done. An item of
// an app that stayed is left out, since that app may still need it.
std::vector<std::string> leftForFinder(const UninstallPlan& plan, const UninstallReport& report) {
    const DoneApps done(report);
    std::vector<std::string> files;
    for (const AppUninstallOutcome& app : report.apps)
        if (app.keptBundle) files.push_back(app.app.path());
    for (const FinderItem& item : plan.finderItems)
        if (done.include(item.appPaths)) files.push_back(item.url);
    return files;
}

void logEnd(const UninstallReport& report) {
    Log::uninstaller.info(fmt::format(
        "Uninstall done: dryRun={} removedApps={}/{} bytes={} problems={} cancelled={} leftForFinder={} {}",
        report.dryRun, report.removedAppCount(), report.apps.size(), report.freedBytes(), report.problemCount(),
        report.wasCancelled, report.finderURLs.size(), secondsText(report.duration)));
    for (const AppUninstallOutcome& app : report.apps) {
        // Counts only the app's own items. The bundle's result is logged beside it, and files that
        // were never tried appear as notAttempted.
        auto problems =
            std::ranges::count_if(app.items, [](const DeletionOutcome& item) { return !item.result.isHandled(); });
        Log::uninstaller.info(fmt::format("Uninstall {}: bundle={} keptBundle={} items={} itemProblems={} "
                                          "notAttempted={}",
                                          app.app.name, app.bundle.result.journalWord(), app.keptBundle,
                                          app.items.size(), problems, app.notAttempted));
    }
}

} // namespace

mac::Task<UninstallReport> AppUninstaller::run(UninstallPlan plan, bool dryRun, std::vector<RunningAppInfo> runningApps,
                                               Progress progress) const {
    auto start = mac::ContinuousClock::now();
    Log::uninstaller.info(
        fmt::format("Uninstall start: apps={} requests={} dryRun={}", plan.jobs.size(), plan.requestCount(), dryRun));
    const TrashMover mover{helper, dryRun, std::move(runningApps), recorder};
    UninstallReport report{.dryRun = dryRun};
    for (const UninstallJob& job : plan.jobs) {
        // Once true, the flag stays true, so no later job can start after one was skipped.
        report.wasCancelled = report.wasCancelled || mac::isCancelled();
        if (report.wasCancelled) {
            report.apps.push_back(cancelled(job));
        } else {
            // A task of its own: an app that was begun is finished whatever happens to the run.
            const AppRemoval removal(*this, job, mover);
            // The task works through references to this object, the job and the mover. Awaiting it
            // here keeps all three alive until it ends, so it must not be left to run on its own.
            report.apps.push_back(co_await mac::start(removal.run()));
        }
        if (progress) progress(report.apps.size(), plan.jobs.size());
    }
    // Has to follow the loop: before it, report.apps is incomplete and shared files would be held
    // back for apps not yet handled.
    co_await removeShared(plan, homeDeleter, mover, report);
    report.duration = mac::ContinuousClock::now() - start;
    report.finderURLs = leftForFinder(plan, report);
    logEnd(report);
    co_return report;
}

} // namespace norvale
