/*
 * Runs a scan as a chain of coroutines: list the apps, measure them, find related files and
 * leftovers, measure these. Slow work goes to a worker, and each stage stores its results in the
 * observed findings before the next begins. The search for known apps on all disks runs alongside
 * from the start and is awaited only by findRelatedFiles(). Since start() or stop() can come in
 * during a wait, the stages check for cancellation before they change the findings.
 */
#include "AppScan.h"

#include "ScanLog.h"

#include <SectionKit/ProgressRelay.h>
#include <UninstallerKit/AppInventory.h>
#include <UninstallerKit/AppUsage.h>
#include <UninstallerKit/LibraryAnalysis.h>
#include <UninstallerKit/Log.h>

#include <algorithm>
#include <chrono>
#include <set>
#include <unordered_set>

namespace norvale {
namespace {

using Clock = std::chrono::steady_clock;

/// The Finder may have replaced an app by another one: the path alone doesn't tell.
std::set<std::pair<std::string, std::optional<std::string>>> identitiesOf(const std::vector<InstalledApp>& apps) {
    std::set<std::pair<std::string, std::optional<std::string>>> identities;
    for (const InstalledApp& app : apps)
        identities.emplace(app.path(), app.bundleIdentifier);
    return identities;
}

/// Each path once.
std::vector<std::string> pathsOfRelatedFiles(const AppFindings& findings) {
    // A file shared by several apps can come up under each of them. The set keeps it from being
    // measured and counted in the progress twice, while the vector keeps the order of first
    // appearance.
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

void AppScan::start() {
    // Both old tasks are cancelled before the state changes, so that an overtaken run doesn't
    // write into the new one. The old findings stay until run() has a new list of apps.
    task_.cancel();
    whereaboutsTask_.cancel();
    beganWithHome_ = access_.homeAccess() != HomeAccessState::missing;
    step_ = Step::listing;
    whereaboutsTask_ = mac::start(findWhereabouts()); // takes as long as finding and measuring the apps
    task_ = mac::start(run());
}

void AppScan::stop() {
    // A finished scan goes back to `idle` as well, so appsReady() and its siblings turn false
    // although the findings stay.
    if (step() == Step::idle) return;
    task_.cancel();
    whereaboutsTask_.cancel();
    step_ = Step::idle;
    Log::uninstaller.info("Scan stopped by user");
}

bool AppScan::lacksHome() const {
    // True when a scan began with access missing and it has been granted since; start() notes the
    // state anew, which ends this.
    return step() != Step::idle && !beganWithHome_ && access_.homeAccess() != HomeAccessState::missing;
}

/// A scan that was stopped, or overtaken by a new one, is cancelled: it changes nothing more.
mac::Task<> AppScan::run() {
    onStart();
    auto result = co_await mac::onWorker([roots = AppInventory::defaultRoots(access_.homeDirectory)] {
        return AppInventory{roots}.scan(AppUsage::lastUsedDate);
    });
    if (mac::isCancelled()) co_return;
    // Has to come before the next statement, which moves the apps out of `result`.
    ScanLog::apps(result, access_.homeAccess());
    // Replaces the findings as a whole: sizes, files and leftovers of the scan before go together
    // with its apps.
    findings_ = AppFindings{.apps = std::move(result.apps)};
    onNewApps();

    co_await measureApps();
    if (!mac::isCancelled()) co_await findRelatedFiles();
    if (!mac::isCancelled()) co_await measureLeftovers();
}

mac::Task<> AppScan::measureApps() {
    const auto start = Clock::now();
    step_ = Step::sizing;
    std::vector<std::string> paths;
    std::ranges::transform(findings().apps, std::back_inserter(paths), &InstalledApp::path);
    const Sizes sizes = co_await measure(std::move(paths));
    if (mac::isCancelled()) co_return;
    // Only the bytes are kept for apps; whether a size is complete is remembered just for related
    // files and leftovers.
    findings_.edit([&](AppFindings& found) {
        for (const auto& [path, size] : sizes)
            found.appSizes[path] = size.bytes;
    });
    ScanLog::appSizes(findings(), Clock::now() - start);
}

mac::Task<> AppScan::findRelatedFiles() {
    const auto start = Clock::now();
    step_ = Step::analyzing;
    // A total of 0 tells that items are still being looked for. Without this the count from
    // measuring the apps would stay.
    progress_ = Progress();
    // findWhereabouts() always yields an object, and the worker below relies on that when it
    // dereferences the pointer. Only findWhereaboutsInTime() gives null.
    const auto whereabouts = co_await whereaboutsTask_;
    if (mac::isCancelled()) co_return;
    auto analysis = co_await mac::onWorker(
        [apps = findings().apps, whereabouts] { return LibraryAnalysis::of(apps, *whereabouts); });
    if (mac::isCancelled()) co_return;
    findings_.edit([&](AppFindings& found) {
        found.related = std::move(analysis.related);
        found.identifiers = std::move(analysis.identifiers);
        found.leftovers = std::move(analysis.leftovers);
    });
    onNewLeftovers();
    const auto finding = Clock::now() - start;

    Sizes sizes = co_await measure(pathsOfRelatedFiles(findings()));
    if (mac::isCancelled()) co_return;
    findings_.edit([&](AppFindings& found) { found.itemSizes = std::move(sizes); });
    ScanLog::related(findings(), analysis.unreadableLocations, finding, Clock::now() - start);
}

mac::Task<> AppScan::measureLeftovers() {
    const auto start = Clock::now();
    step_ = Step::measuringLeftovers;
    Sizes sizes = co_await measure(pathsOfLeftovers(findings()));
    if (mac::isCancelled()) co_return;
    // Adds to the sizes of the related files. merge() leaves an entry that is already there as it
    // is.
    findings_.edit([&](AppFindings& found) { found.itemSizes.merge(sizes); });
    // Set after the sizes are stored, so leftoversReady() means that they are there, too.
    step_ = Step::finished;
    ScanLog::leftovers(findings(), Clock::now() - start);
}

mac::Task<AppScan::Sizes> AppScan::measure(std::vector<std::string> paths) {
    const int total = static_cast<int>(paths.size());
    progress_ = Progress{0, total};
    const ProgressRelay<std::size_t> relay(
        [this, total](std::size_t done) { progress_.setSoon(Progress{static_cast<int>(done), total}); });
    // The worker refers to `paths` and `relay` in this coroutine's frame, so both must last until
    // it is done.
    const auto sizes =
        co_await mac::onWorker([&] { return DiskSize::measure(paths, [&](std::size_t done) { relay.report(done); }); });
    Sizes byPath;
    // Relies on one size per path, in the order of the paths.
    for (std::size_t i = 0; i < paths.size(); ++i)
        byPath.emplace(std::move(paths[i]), sizes[i]);
    co_return byPath;
}

void AppScan::compareWithDisk(std::function<void(const Difference&)> then) {
    // A call during a comparison is dropped, and its `then` is never called.
    if (isComparing()) return;
    isComparing_ = true;
    mac::start([this, then = std::move(then)]() -> mac::Task<> {
        const Difference found = co_await difference();
        // Reset before `then` runs, so that `then` may begin another comparison.
        isComparing_ = false;
        then(found);
    });
}

mac::Task<AppScan::Difference> AppScan::difference() const {
    // Identities need no date of last use, so the lookup is replaced by one that finds nothing.
    const auto now = co_await mac::onWorker([roots = AppInventory::defaultRoots(access_.homeDirectory)] {
        return identitiesOf(AppInventory{roots}.scan([](const std::string&) { return std::nullopt; }).apps);
    });
    const auto listed = identitiesOf(findings().apps);
    const auto missingIn = [](const auto& apps, const auto& others) {
        return static_cast<int>(std::ranges::count_if(apps, [&](const auto& app) { return !others.contains(app); }));
    };
    // With A and B listed and B and C on the disk, one is added and one removed. An app replaced
    // at the same path by one with another bundle identifier counts once in each.
    co_return Difference{.added = missingIn(now, listed), .removed = missingIn(listed, now)};
}

mac::Task<AppScan::Whereabouts> AppScan::findWhereabouts() const {
    return mac::onWorker([find = findKnownApps, home = access_.homeDirectory] {
        return std::make_shared<const AppWhereabouts>(AppWhereabouts{find(), home});
    });
}

mac::Task<AppScan::Whereabouts> AppScan::findWhereaboutsInTime() const {
    // The search and the timer race to give the reply, and the first one decides. When `patience`
    // runs out, the timer cancels the search and answers null. The closures hold copies of the
    // reply, since the timer may fire after this coroutine has ended.
    const mac::Reply<Whereabouts> found;
    const auto search = mac::start(findWhereabouts());
    mac::start([=]() -> mac::Task<> { found.give(co_await search); });
    mac::MainQueue::postAfter(patience, [=] {
        search.cancel();
        found.give(nullptr);
    });
    co_return co_await found;
}

} // namespace norvale
