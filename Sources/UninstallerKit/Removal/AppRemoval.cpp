/*
 * Removes one app of a plan and reports what became of the bundle, its files and its login
 * entries. run() reads the login entries first, then either moves the bundle and its files or, if
 * the job keeps the bundle, checks the app and moves only the files. In both cases the files are
 * touched only after the bundle's move or check has succeeded; otherwise keepingAll() reports them
 * as not attempted. The login entries go last, and only if the outcome counts the bundle as
 * handled.
 */
#include "AppRemoval.h"

#include "Log.h"

#include <fmt/format.h>

namespace norvale {
namespace {

std::vector<std::string> pathsOf(const std::vector<OpenAtLoginAppEntry>& entries) {
    std::vector<std::string> paths;
    std::ranges::transform(entries, std::back_inserter(paths), &OpenAtLoginAppEntry::path);
    return paths;
}

} // namespace

mac::Task<AppUninstallOutcome> AppRemoval::run() const {
    uninstaller_.applicationsDeleter.writeJournal(
        fmt::format("UNINSTALL {} ({}) {}{}{}", job_.app.name, job_.app.bundleIdentifier.value_or("-"), job_.app.path(),
                    job_.keepsBundle ? " [FILES ONLY, APP STAYS]" : "", mover_.dryRun ? " [DRY]" : ""));
    // Once the app has moved, its entries can't be told from others.
    auto entries = co_await mac::onWorker([&] {
        // A missing openAtLogin and a lookup without an answer both end as an empty list, which
        // skips the recorder and the removal below.
        auto found = uninstaller_.openAtLogin ? uninstaller_.openAtLogin->entriesOf(job_.app.path()) : std::nullopt;
        return found.value_or(std::vector<OpenAtLoginAppEntry>());
    });
    // Noted before anything moves, so the recorder has the paths even if the run ends halfway.
    if (!entries.empty() && mover_.recorder) mover_.recorder->noteOpenAtLogin(pathsOf(entries));
    auto outcome = co_await (job_.keepsBundle ? removeFilesOnly() : removeAppWithFiles());
    if (outcome.bundleHandled() && !entries.empty())
        outcome.openAtLoginRemoved = co_await removeFromLogin(std::move(entries));
    co_return outcome;
}

mac::Task<AppUninstallOutcome> AppRemoval::removeAppWithFiles() const {
    std::vector<DeletionRequest> request{job_.bundleRequest};
    auto outcomes = co_await (job_.bundleViaHelper ? mover_.moveViaHelper(std::move(request))
                                                   : mover_.move(uninstaller_.applicationsDeleter, std::move(request)));
    // The request holds one bundle, so the first outcome is its own. An empty answer is treated as
    // notFound, which keeps front() from being called on an empty list.
    auto bundle = outcomes.empty() ? DeletionOutcome{job_.bundleRequest, SkipReason::notFound, {}} : outcomes.front();
    if (!bundle.result.isHandled()) {
        Log::uninstaller.info(fmt::format("Uninstall {}: bundle not removed ({}); its files are kept", job_.app.name,
                                          bundle.result.journalWord()));
        co_return keepingAll(std::move(bundle));
    }
    co_return AppUninstallOutcome{.app = job_.app, .bundle = std::move(bundle), .items = co_await removeFiles()};
}

// Runs the deleter's check on the bundle without moving it, so a reason to skip the app also
// protects its files. If there is none, the bundle's outcome is still requiresAdmin, as it stays
// in place, and keptBundle makes the uninstaller list it for the Finder.
mac::Task<AppUninstallOutcome> AppRemoval::removeFilesOnly() const {
    auto reason = co_await mac::onWorker(
        [&] { return uninstaller_.applicationsDeleter.skipReason(job_.bundleRequest, mover_.runningApps); });
    if (reason) {
        Log::uninstaller.info(fmt::format("Uninstall {}: app check failed ({}); its files are kept", job_.app.name,
                                          reason->journalText()));
        co_return keepingAll({job_.bundleRequest, *reason, {}});
    }
    co_return AppUninstallOutcome{.app = job_.app,
                                  .bundle = {job_.bundleRequest, SkipReason::requiresAdmin, {}},
                                  .items = co_await removeFiles(),
                                  .keptBundle = true};
}

// Home items go first, then the system items through the helper, and the outcomes keep that order.
// A failed item doesn't stop the others: each list is handed over whole.
mac::Task<std::vector<DeletionOutcome>> AppRemoval::removeFiles() const {
    auto outcomes = co_await mover_.move(uninstaller_.homeDeleter, job_.itemRequests);
    auto system = co_await mover_.moveViaHelper(job_.systemItemRequests);
    outcomes.insert(outcomes.end(), system.begin(), system.end());
    co_return outcomes;
}

mac::Task<std::vector<std::string>> AppRemoval::removeFromLogin(std::vector<OpenAtLoginAppEntry> entries) const {
    // A dry run answers the paths as if they had been removed, so its report shows what a real run
    // would aim for.
    if (mover_.dryRun) {
        Log::uninstaller.info(fmt::format("Open at Login WOULD-REMOVE: {} entries={}", job_.app.name, entries.size()));
        co_return pathsOf(entries);
    }
    // openAtLogin can be used unchecked here: run() calls this only with entries, and entries can
    // only have come from it.
    auto removed = co_await mac::onWorker([&] { return uninstaller_.openAtLogin->removeEntries(entries); });
    Log::uninstaller.info(fmt::format("Open at Login removed: {} {}/{}", job_.app.name, removed, entries.size()));
    co_return removed > 0 ? pathsOf(entries) : std::vector<std::string>();
}

// With 9 home items and 3 system items, notAttempted is 12 and the list of item outcomes stays
// empty.
AppUninstallOutcome AppRemoval::keepingAll(DeletionOutcome bundle) const {
    return {.app = job_.app,
            .bundle = std::move(bundle),
            .notAttempted = job_.itemRequests.size() + job_.systemItemRequests.size()};
}

} // namespace norvale
