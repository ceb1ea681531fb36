/*
 * Moves the files of apps that are already gone to the Trash, group by group of leftovers.
 * requests() sorts the removable items into those for the home deleter and those for the helper,
 * while finderURLs() picks the ones left to the user; both ask the same itemLock rule. run() stops
 * the launchd services found among the files, moves the files, then hands the stopped services to
 * restartStopped(). historyRecord() builds the history entry from the same selection before
 * anything has moved.
 */
#include "LeftoverRemover.h"

#include "LaunchdServiceFinder.h"
#include "Log.h"
#include "LogTexts.h"
#include "TrashMover.h"
#include "UninstallRules.h"

#include <Data/CaseNames.h>
#include <Tasks/ContinuousClock.h>
#include <Text/Lists.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

std::vector<std::string> idsOf(const std::vector<LeftoverGroup>& groups) {
    std::vector<std::string> ids;
    std::ranges::transform(groups, std::back_inserter(ids), &LeftoverGroup::id);
    return ids;
}

// Joins copies of both lists, so a service is found whether its file lies in the home folder or in
// the system's. The requests themselves stay intact for the move that follows.
std::vector<LaunchdService> servicesAmong(const LeftoverRemover::Requests& requests, const std::string& home) {
    auto all = requests.home;
    all.insert(all.end(), requests.system.begin(), requests.system.end());
    return LaunchdServiceFinder::folderServices(all, home);
}

// wasCancelled is worked out anew over all outcomes so far, not just the new ones. A cancelled
// home item therefore still counts after the helper's outcomes are added without any cancellation.
void append(LeftoverReport& report, std::vector<DeletionOutcome> outcomes) {
    report.outcomes.insert(report.outcomes.end(), std::make_move_iterator(outcomes.begin()),
                           std::make_move_iterator(outcomes.end()));
    report.wasCancelled = std::ranges::any_of(
        report.outcomes, [](const DeletionOutcome& outcome) { return outcome.result == SkipReason::cancelled; });
}

} // namespace

LeftoverRemover::Requests LeftoverRemover::requests(const std::vector<LeftoverGroup>& groups,
                                                    const UninstallContext& context, const Sizes& sizes) {
    Requests requests;
    for (const LeftoverGroup& group : groups) {
        for (const RelatedItem& item : group.items) {
            // An item with any lock gets no request at all, so it shows up neither in the outcomes
            // nor in the problem count.
            if (UninstallRules::itemLock(item, {}, context)) continue;
            // A path without a known size is requested with 0 bytes. It is still moved, but adds
            // nothing to the freed bytes.
            auto size = sizes.find(item.path());
            (item.isSystem ? requests.system : requests.home)
                .push_back({.url = item.url,
                            .root = item.rootURL,
                            .ownerBundleIDs = {group.id},
                            .expectedBytes = size == sizes.end() ? 0 : size->second});
        }
    }
    return requests;
}

std::vector<std::string> LeftoverRemover::finderURLs(const std::vector<LeftoverGroup>& groups,
                                                     const UninstallContext& context) {
    std::vector<std::string> files;
    for (const LeftoverGroup& group : groups)
        for (const RelatedItem& item : group.items)
            if (UninstallRules::leavesForFinder(UninstallRules::itemLock(item, {}, context), context))
                files.push_back(item.url);
    return files;
}

// Passes no sizes, because only the paths of the requests are used. An item at /a/b is entered
// with /a/b as both original and trashed; the group's identifier serves as the app's name, too.
UninstallRecord LeftoverRemover::historyRecord(const std::vector<LeftoverGroup>& groups,
                                               const UninstallContext& context) {
    UninstallRecord record{.id = mac::Uuid::random(), .date = mac::now(), .isLeftovers = true};
    for (const std::string& id : idsOf(groups))
        record.apps.push_back({.name = id, .bundleIdentifier = id});
    const auto [home, system] = requests(groups, context, {});
    for (const auto* items : {&home, &system})
        for (const DeletionRequest& item : *items)
            record.entries.push_back({.original = item.url, .trashed = item.url});
    if (!finderURLs(groups, context).empty()) record.hadFinderItems = true;
    return record;
}

mac::Task<LeftoverReport> LeftoverRemover::run(std::vector<LeftoverGroup> groups, UninstallContext context, Sizes sizes,
                                               bool dryRun, std::vector<RunningAppInfo> runningApps) const {
    auto start = mac::ContinuousClock::now();
    // Requests and Finder paths are both settled before anything is touched, so they describe the
    // same state of the files.
    auto wanted = requests(groups, context, sizes);
    Log::uninstaller.info(fmt::format("Leftovers start: groups={} items={}+{} dryRun={}", groups.size(),
                                      wanted.home.size(), wanted.system.size(), dryRun));
    LeftoverReport report{.groups = idsOf(groups), .dryRun = dryRun, .finderURLs = finderURLs(groups, context)};
    homeDeleter.writeJournal("LEFTOVERS " + mac::joinedTexts(report.groups, ", ") + (dryRun ? " [DRY]" : ""));

    // Has to come before the moves: these empty the lists in wanted, and the services are to be
    // stopped while their files are still in place.
    auto jobs = co_await mac::onWorker([&] { return servicesAmong(wanted, context.home); });
    if (dryRun) {
        // A dry run only logs the services. report.services stays empty, so nothing is restarted
        // below either.
        for (const LaunchdService& job : jobs)
            Log::uninstaller.info(fmt::format("Service WOULD-STOP: {} ({})", job.label, mac::caseName(job.scope)));
    } else if (services) {
        // With a recorder, the stop goes through it, so that it learns of the services; without
        // one, they are stopped directly.
        report.services = co_await (recorder ? recorder->stop(std::move(jobs), *services) : services->stop(jobs));
    }

    const TrashMover mover{helper, dryRun, std::move(runningApps), recorder};
    // The two moves run one after the other, so home outcomes precede system outcomes in the
    // report.
    append(report, co_await mover.move(homeDeleter, std::move(wanted.home)));
    append(report, co_await mover.moveViaHelper(std::move(wanted.system)));

    // services can be used unchecked here, as report.services is filled only in the branch that
    // has tested it. The answer replaces the list, so the report shows the state after the
    // restart.
    if (!report.services.empty()) report.services = co_await services->restartStopped(std::move(report.services));
    report.duration = mac::ContinuousClock::now() - start;
    Log::uninstaller.info(
        fmt::format("Leftovers done: dryRun={} handled={}/{} bytes={} problems={} leftForFinder={} {}", dryRun,
                    report.handledCount(), report.outcomes.size(), report.freedBytes(), report.problemCount(),
                    report.finderURLs.size(), secondsText(report.duration)));
    co_return report;
}

} // namespace norvale
