/*
 * Carries out a clean batch by batch and merges the results into one report. run() first stores
 * the open apps, the Trash IDs and the older versions, which the later steps check against. The
 * user's own items go first, then refused Trash items through the helper, moves to the Trash,
 * older versions, preference files, sessions and system items. The steps are awaited one after
 * another, so `stepsDone_` has one writer at a time. The batches after the Trash steps look for a
 * cancel before they start and then report their items as skipped.
 */
#include "CleanRun.h"

#include <CleanupEngine/BrokenPlists.h>
#include <CleanupEngine/ClaudeSessions.h>
#include <CleanupEngine/Log.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <SafeDelete/UserTempRoots.h>
#include <SectionKit/DeletionServices.h>
#include <Text/Lists.h>
#include <Text/Localized.h>

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <unistd.h>

namespace norvale {
namespace {

std::string name(const DeletionRequest& request) { return mac::lastComponent(request.url); }

// Splits `requests` in two and keeps the order in both parts: from a, V, b, W with V and W meant,
// a and b stay and V and W are returned. The meant ones are copied before erase(), which makes
// their range invalid.
std::vector<DeletionRequest> take(std::vector<DeletionRequest>& requests, auto isMeant) {
    const auto meant = std::ranges::stable_partition(requests, std::not_fn(isMeant));
    const std::vector taken(meant.begin(), meant.end());
    requests.erase(meant.begin(), meant.end());
    return taken;
}

DeletionReport untouched(const std::vector<DeletionRequest>& requests, const DeletionResult& why) {
    return DeletionReport::same(requests, why, false);
}

/// The helper answers for items in the Trash as it sees them; the user asked for them under their own paths.
void giveOwnRequestsBack(DeletionReport& reply, const std::vector<DeletionRequest>& sent) {
    // Matching by name alone is enough because needsAdministrator() lets through only items
    // directly in the Trash, where a name occurs once. The map points into `sent`, which must stay
    // unchanged meanwhile.
    std::map<std::string, const DeletionRequest*> requestOfName;
    for (const DeletionRequest& request : sent)
        requestOfName.try_emplace(name(request), &request);
    for (DeletionOutcome& outcome : reply.outcomes)
        if (const auto own = requestOfName.find(name(outcome.request)); own != requestOfName.end())
            outcome.request = *own->second;
}

} // namespace

CleanRun::CleanRun(std::string home, SystemCleaner* systemCleaner, std::function<void(double)> progress) :
    home_(std::move(home)), systemCleaner_(systemCleaner), progress_(std::move(progress)) {}

// Meant for one run of an object: the step counter isn't set back here.
mac::Task<DeletionReport> CleanRun::run(CleanBatches batches) {
    runningApps_ = DeletionServices::runningApps();
    trashed_ = std::move(batches.trashed);
    versions_ = std::move(batches.versions);
    // The helper can't say how far it is, so all of its work is one step.
    stepCount_ = batches.home.size() + batches.brokenPlists.size() + batches.sessions.size() + !batches.system.empty();

    // The steps must be counted before this, as take() shortens the list. Older versions are kept
    // apart because each needs a check of its own right before it is removed.
    auto versions =
        take(batches.home, [this](const DeletionRequest& request) { return versions_.contains(request.url); });
    // What moves to the Trash comes last: it may get the name of an item that was found there and is gone by now.
    const auto moved =
        take(batches.home, [](const DeletionRequest& request) { return request.mode == DeletionMode::trash; });
    // Runs even when no items are left in this list, as its report is the one that the others are
    // merged into.
    auto report = co_await mac::onWorker([&] { return remove(DeletionScope::Home{home_}, batches.home); });
    // Has to come before the moves below: the helper's items are matched by name, and a moved item
    // could take one of those names.
    report = co_await emptyTrashAsAdministrator(std::move(report));
    if (!moved.empty())
        report = report.merging(co_await mac::onWorker([&] { return remove(DeletionScope::Home{home_}, moved); }));
    if (!versions.empty()) report = report.merging(co_await cleanVersions(std::move(versions)));
    if (!batches.brokenPlists.empty())
        report = report.merging(co_await cleanPreferences(std::move(batches.brokenPlists)));
    if (!batches.sessions.empty()) report = report.merging(co_await cleanSessions(std::move(batches.sessions)));
    if (!batches.system.empty()) report = report.merging(co_await cleanSystem(std::move(batches.system)));
    co_return report;
}

// Called on a worker. Each way to remove something without the helper ends here, so the checks for
// open apps and for Trash IDs apply to all of them.
DeletionReport CleanRun::remove(DeletionScope scope, const Requests& requests) {
    const auto deleter = DeletionServices::makeDeleter(std::move(scope));
    // `done` counts within this call only, so the steps of earlier calls are added. With 3 home
    // items, 1 preference file and 5 system items there are 3 + 1 + 1 = 5 steps, and the second
    // home item brings the progress to 2 / 5 = 0.4.
    const auto report = [this](std::size_t done, std::size_t) {
        progress_.report(static_cast<double>(stepsDone_ + done) / static_cast<double>(stepCount_));
    };
    // Guards against a path that now leads to another file: if the scan found ID 7 in the Trash
    // and the path now has ID 9, the item isn't meant any more. Paths that weren't in the Trash
    // pass.
    const auto isStillMeant = [&](std::size_t place, const mac::FileStatus& now) {
        const auto found = trashed_.find(requests[place].url);
        return found == trashed_.end() || found->second == now.fileID;
    };
    auto removed =
        deleter.deleteItems(requests, {.runningApps = runningApps_, .progress = report, .isStillMeant = isStillMeant});
    // Skipped and failed items count as well, so the progress doesn't fall behind.
    stepsDone_ += requests.size();
    return removed;
}

/// Items that others put into the user's Trash can be removed only by the helper.
mac::Task<DeletionReport> CleanRun::emptyTrashAsAdministrator(DeletionReport report) {
    // Without a helper, or after a cancel, the refused items stay in the report as failures.
    if (!systemCleaner_ || mac::isCancelled()) co_return report;
    Requests refused;
    for (const DeletionOutcome& outcome : report.outcomes)
        if (needsAdministrator(outcome)) refused.push_back(outcome.request);
    // The helper is used only if it is enabled already; nothing here asks the user to enable it.
    if (refused.empty() || systemCleaner_->helperAccess() != HelperAccess::enabled) co_return report;

    std::vector<std::string> names;
    std::ranges::transform(refused, std::back_inserter(names), name);
    Log::cleanup.info(fmt::format("Cleaner: {} Trash items need administrator rights, sent to the helper: {}",
                                  refused.size(), mac::joinedTexts(names, ", ")));
    auto reply = co_await systemCleaner_->emptyTrashItems(refused);
    // Restores the user's paths before the merge, since sizes are later looked up by them.
    giveOwnRequestsBack(reply, refused);
    // The helper's answers replace the failures. Without this, each such item would be in the
    // report twice, once as failed. The step counter stays as it is, because remove() has counted
    // these items.
    std::erase_if(report.outcomes, [this](const DeletionOutcome& outcome) { return needsAdministrator(outcome); });
    co_return report.merging(reply);
}

bool CleanRun::needsAdministrator(const DeletionOutcome& outcome) const {
    const auto& [request, result, trashedTo] = outcome;
    const bool isRefused = result.kind == DeletionResult::failed &&
                           (result.code == mac::ErrorCode::notPermitted || result.code == mac::ErrorCode::accessDenied);
    // Only whole items directly in the Trash qualify: ~/.Trash/a.zip does, but ~/.Trash/b/a.zip
    // doesn't, nor does a request for a folder's contents only. Both paths are standardized, so
    // that different spellings of one place compare equal.
    return isRefused && request.mode == DeletionMode::remove && !request.contentsOnly &&
           mac::parent(standardizedPath(request.url)) == standardizedPath(mac::joined(home_, ".Trash"));
}

/// A program may still run from an older version, or a link lead to it again since the scan.
mac::Task<DeletionReport> CleanRun::cleanVersions(Requests requests) {
    if (mac::isCancelled()) co_return untouched(requests, SkipReason::cancelled);
    co_return co_await mac::onWorker([&] {
        DeletionReport report;
        // One at a time, so that each check comes right before its removal and not before that of
        // all the others. at() finds each path, as run() chose these requests by the same map.
        for (const DeletionRequest& request : requests) {
            const auto reason = OlderVersions::reasonToStay(request.url, versions_.at(request.url), home_);
            report =
                report.merging(reason ? untouched({request}, *reason) : remove(DeletionScope::Home{home_}, {request}));
            // remove() has counted the step of an item that it was given; one that stays has to be
            // counted here.
            if (!reason) continue;
            Log::cleanup.info(fmt::format("Cleaner: {} skipped, the version is in use", name(request)));
            ++stepsDone_;
        }
        return report;
    });
}

/// An app may have written a new file since the scan, or while others were removed.
mac::Task<DeletionReport> CleanRun::cleanPreferences(Requests requests) {
    if (mac::isCancelled()) co_return untouched(requests, SkipReason::cancelled);
    // Declared outside the worker's closure, because the files that stay are needed after it for
    // the report.
    BrokenPlists::Recheck preferences;
    auto report = co_await mac::onWorker([&] {
        preferences = BrokenPlists::recheck(requests);
        for (const DeletionRequest& request : preferences.others)
            Log::cleanup.info(
                fmt::format("Cleaner: {} skipped, the preference file is no longer broken", name(request)));
        return remove(DeletionScope::Home{home_}, preferences.broken);
    });
    // These never reach remove(), so their steps are added here; otherwise the progress would stop
    // short.
    stepsDone_ += preferences.others.size();
    co_return report.merging(untouched(preferences.others, SkipReason::changedSinceScan));
}

mac::Task<DeletionReport> CleanRun::cleanSessions(Requests requests) {
    if (mac::isCancelled()) co_return untouched(requests, SkipReason::cancelled);
    Requests reopened;
    auto report = co_await mac::onWorker([&] {
        std::set<std::string> names;
        std::ranges::transform(requests, std::inserter(names, names.end()), name);
        // Asks anew which folders belong to archived sessions, as one may have been opened again
        // since the scan. Folders are compared by name.
        const auto stillArchived = ClaudeSessions::archivedFolders(home_, names, mac::now());
        Requests archived;
        for (const DeletionRequest& request : requests)
            (stillArchived.contains(name(request)) ? archived : reopened).push_back(request);
        for (const DeletionRequest& request : reopened)
            Log::cleanup.info(
                fmt::format("Cleaner: {} skipped, its Claude Code session is no longer archived", name(request)));
        // These folders are in the user's temporary places, so the deleter gets that scope instead
        // of the home folder.
        return remove(DeletionScope::UserTemp{UserTempRoots::roots(::getuid())}, archived);
    });
    stepsDone_ += reopened.size();
    // Told as kept by a running app, and not as changed, so the user learns what holds them.
    co_return report.merging(untouched(reopened, SkipReason::running("Claude Code")));
}

mac::Task<DeletionReport> CleanRun::cleanSystem(Requests requests) {
    if (mac::isCancelled()) co_return untouched(requests, SkipReason::cancelled);
    // Without a helper each item is reported as failed, so that none of them goes missing from the
    // report.
    if (!systemCleaner_)
        co_return untouched(requests, DeletionResult::failure(0, mac::localized("helper not available")));
    auto report = co_await systemCleaner_->cleanSystemItems(requests, runningApps_);
    // The helper's work is the last step of the run, so the progress is complete whatever the
    // single results are.
    progress_.report(1);
    co_return report;
}

} // namespace norvale
