/*
 * Finds the installed apps, measures them, and then looks for their related files and for
 * leftovers of apps that are gone. scan cancels the run before it and starts runScan, which fills
 * findings_ step by step, so the list can be used while sizes are still coming in. The search for
 * known apps runs beside it in whereaboutsTask_, and findRelatedFiles waits for it. After each
 * wait a cancelled run returns without writing, since a newer scan may own the same state.
 * checkAppListFreshness compares the list with the disk and scans again if they differ.
 */
#include "ScanLog.h"
#include "UninstallerSession.h"
#include <UninstallerKit/LibraryAnalysis.h>

#include <SectionKit/ProgressRelay.h>
#include <UninstallerKit/AppInventory.h>
#include <UninstallerKit/AppUsage.h>
#include <UninstallerKit/Log.h>

#include <algorithm>
#include <chrono>
#include <fmt/format.h>

namespace norvale {
namespace {

using Clock = std::chrono::steady_clock;
using Sizes = std::unordered_map<std::string, MeasuredSize>;

/// Takes what is no longer there out of a selection.
template <class Ids, class IsThere>
Ids remaining(Ids ids, IsThere isThere) {
    // Used after each scan, so that selections and marks survive it where their app or group still
    // exists.
    std::erase_if(ids, [&](const std::string& id) { return !isThere(id); });
    return ids;
}

/// Each path once.
std::vector<std::string> pathsOfRelatedFiles(const AppFindings& findings) {
    // Apps can share a related file, so a path already seen is skipped and measured only once. The
    // order of first sight is kept.
    std::vector<std::string> paths;
    std::unordered_set<std::string> seen;
    for (const InstalledApp& app : findings.apps)
        for (const RelatedItem& item : findings.relatedItems(app))
            if (seen.insert(item.path()).second) paths.push_back(item.path());
    return paths;
}

std::vector<std::string> pathsOfLeftovers(const AppFindings& findings) {
    std::vector<std::string> paths;
    for (const LeftoverGroup& group : findings.leftovers)
        for (const RelatedItem& item : group.items)
            paths.push_back(item.path());
    return paths;
}

} // namespace

void UninstallerSession::scan() {
    // Both tasks are cancelled before the new ones are assigned, or the old run could still write
    // its results over the new ones.
    scanTask_.cancel();
    whereaboutsTask_.cancel();
    phase_ = Phase::loading;
    // Blocks the leftover removal until measureLeftovers has finished in the new run.
    leftoversReady_ = false;
    scanTask_ = mac::start(runScan());
}

void UninstallerSession::stopScan() {
    if (phase() == Phase::idle) return;
    scanTask_.cancel();
    whereaboutsTask_.cancel();
    // The flags are cleared here because the cancelled steps return before they reach their own
    // reset.
    isSizing_ = false;
    isAnalyzing_ = false;
    isMeasuringLeftovers_ = false;
    phase_ = Phase::idle;
    Log::uninstaller.info("Scan stopped by user");
}

void UninstallerSession::grantHomeAccessAndScan() {
    access.grantHomeAccess();
    if (access.homeAccess() == HomeAccessState::granted) scan();
}

/// A scan that was stopped, or overtaken by a new one, is cancelled: it changes nothing more.
mac::Task<> UninstallerSession::runScan() {
    // Goes through all disks, while the apps are found and measured.
    whereaboutsTask_ = mac::start(mac::onWorker([find = findKnownApps, home = access.homeDirectory] {
        // Shared and const, so that the analysis on another worker can use it without a copy.
        return std::make_shared<const AppWhereabouts>(AppWhereabouts{find(), home});
    }));
    pruneHistory();
    auto result = co_await mac::onWorker([roots = AppInventory::defaultRoots(access.homeDirectory)] {
        return AppInventory{roots}.scan(AppUsage::lastUsedDate);
    });
    if (mac::isCancelled()) co_return;
    // Looks into findings() only when called, so it checks against the new list although it is
    // defined before that is stored.
    const auto isListed = [&](const std::string& path) { return findings().app(path) != nullptr; };
    ScanLog::apps(result, access.homeAccess());
    // Replaces everything, including sizes, related files and leftovers of the last scan. The
    // later steps fill them in again.
    findings_ = AppFindings{.apps = std::move(result.apps)};
    selection = remaining(selection.get(), isListed);
    markedApps_ = remaining(markedApps_.get(), isListed);
    // From here the apps count as loaded, though sizes and related files are still missing. Code
    // that needs those has to ask the separate flags.
    phase_ = Phase::loaded;

    // The order matters: the leftovers measured last are found by the step before, and their sizes
    // are added to the map which that step assigns.
    co_await measureApps();
    if (!mac::isCancelled()) co_await findRelatedFiles();
    if (!mac::isCancelled()) co_await measureLeftovers();
}

mac::Task<> UninstallerSession::measureApps() {
    const auto start = Clock::now();
    isSizing_ = true;
    std::vector<std::string> paths;
    std::ranges::transform(apps(), std::back_inserter(paths), &InstalledApp::path);
    const Sizes sizes = co_await measure(std::move(paths), sizingProgress_);
    if (mac::isCancelled()) co_return;
    // Adds all sizes in one edit instead of one change for each app.
    findings_.edit([&](AppFindings& found) {
        for (const auto& [path, size] : sizes)
            found.appSizes[path] = size.bytes;
    });
    isSizing_ = false;
    ScanLog::appSizes(findings(), Clock::now() - start);
}

mac::Task<> UninstallerSession::findRelatedFiles() {
    const auto start = Clock::now();
    isAnalyzing_ = true;
    analysisProgress_ = Progress();
    // Usually the long wait of this step, as the search goes through all disks. The time counts
    // towards the finding time in the log.
    const auto whereabouts = co_await whereaboutsTask_;
    if (mac::isCancelled()) co_return;
    auto analysis =
        co_await mac::onWorker([apps = apps(), whereabouts] { return LibraryAnalysis::of(apps, *whereabouts); });
    if (mac::isCancelled()) co_return;
    findings_.edit([&](AppFindings& found) {
        found.related = std::move(analysis.related);
        found.identifiers = std::move(analysis.identifiers);
        found.leftovers = std::move(analysis.leftovers);
    });
    // Done as soon as the new groups are known, so that no mark stays for a group that is gone.
    markedLeftovers_ =
        remaining(markedLeftovers_.get(), [&](const std::string& id) { return findings().leftover(id) != nullptr; });
    const auto finding = Clock::now() - start;

    Sizes sizes = co_await measure(pathsOfRelatedFiles(findings()), analysisProgress_);
    if (mac::isCancelled()) co_return;
    // Assigns the whole map, so the leftover sizes may only be merged after this.
    findings_.edit([&](AppFindings& found) { found.itemSizes = std::move(sizes); });
    isAnalyzing_ = false;
    ScanLog::related(findings(), analysis.unreadableLocations, finding, Clock::now() - start);
}

mac::Task<> UninstallerSession::measureLeftovers() {
    const auto start = Clock::now();
    isMeasuringLeftovers_ = true;
    Sizes sizes = co_await measure(pathsOfLeftovers(findings()), leftoverProgress_);
    if (mac::isCancelled()) co_return;
    // merge leaves a path that is already there as it is, so sizes of related files aren't
    // replaced.
    findings_.edit([&](AppFindings& found) { found.itemSizes.merge(sizes); });
    isMeasuringLeftovers_ = false;
    // Set only at the end of a complete run. A cancelled one leaves it false, and
    // beginLeftoverRemoval then goes no further.
    leftoversReady_ = true;
    ScanLog::leftovers(findings(), Clock::now() - start);
}

// The result is keyed by path, and a path given twice keeps its first size. The progress object
// belongs to the session and must outlive the wait. For 3 paths it goes from 0 of 3 to 3 of 3.
mac::Task<Sizes> UninstallerSession::measure(std::vector<std::string> paths, mac::Observed<Progress>& progress) {
    const int total = static_cast<int>(paths.size());
    progress = Progress{0, total};
    const ProgressRelay<std::size_t> relay(
        [&, total](std::size_t done) { progress.setSoon(Progress{static_cast<int>(done), total}); });
    const auto sizes =
        co_await mac::onWorker([&] { return DiskSize::measure(paths, [&](std::size_t done) { relay.report(done); }); });
    // Sets the end itself, as the relayed steps may arrive late or not at all. Not after a cancel,
    // because a newer scan may already use the same progress.
    if (!mac::isCancelled()) progress = Progress{total, total};
    Sizes byPath;
    // Sizes come back in the order of the paths, so the index joins them. The paths can be moved
    // only now that the worker is done with them.
    for (std::size_t i = 0; i < paths.size(); ++i)
        byPath.emplace(std::move(paths[i]), sizes[i]);
    co_return byPath;
}

// Compares paths only, so the lookup of the last use is replaced by one that gives nothing. An app
// replaced at the same path counts as unchanged.
mac::Task<UninstallerSession::AppListDifference> UninstallerSession::appListDifference() {
    auto found = co_await mac::onWorker([roots = AppInventory::defaultRoots(access.homeDirectory)] {
        return AppInventory{roots}.scan([](const std::string&) { return std::nullopt; }).apps;
    });
    Paths onDisk, listed;
    for (const InstalledApp& app : found)
        onDisk.insert(app.path());
    for (const InstalledApp& app : apps())
        listed.insert(app.path());
    // With A, B and C on disk and A and D in the list, B and C are added and D is removed: 2 and
    // 1. Comparing only the totals would miss an exchange of one app for another.
    const auto missingIn = [](const Paths& paths, const Paths& others) {
        return static_cast<int>(
            std::ranges::count_if(paths, [&](const std::string& path) { return !others.contains(path); }));
    };
    co_return AppListDifference{.added = missingIn(onDisk, listed), .removed = missingIn(listed, onDisk)};
}

// True only when the list is loaded and no uninstall, leftover removal or put back is under way.
// beginLeftoverRemoval uses it too, after its own search.
bool UninstallerSession::isFreshnessCheckDue() const {
    return phase() == Phase::loaded && uninstallStage() == UninstallStage::none &&
           leftoverStage() == LeftoverStage::none && !isRestoring();
}

void UninstallerSession::checkAppListFreshness() {
    if (!isFreshnessCheckDue() || isCheckingFreshness()) return;
    // Set before the task starts, so that calls in quick succession don't search the disk twice.
    isCheckingFreshness_ = true;
    mac::start([this]() -> mac::Task<> {
        const auto difference = co_await appListDifference();
        isCheckingFreshness_ = false;
        // Asked again after the wait, since a scan or an uninstall may have begun meanwhile. A
        // rescan would then disturb it.
        if (difference.isUnchanged() || !isFreshnessCheckDue()) co_return;
        Log::uninstaller.info(fmt::format("App list changed outside Norvale (added {}, removed {}); rescanning",
                                          difference.added, difference.removed));
        scan();
    });
}

} // namespace norvale
