/*
 * Holds the state of the Privacy section and runs its work as tasks: scanning, removing and
 * opening browsers. A scan runs on a worker, replaces the last result and drops marks that no
 * longer apply. A removal takes a copy of the marks, waits for a scan under way and then for the
 * browsers to quit, removes on a worker, and ends with a new scan. The activity value ties these
 * together: while it is set, no new scan or removal starts, so it has to be cleared before the
 * closing scan is asked for.
 */
#include "PrivacySession.h"

#include "BrowserCleanup.h"
#include "PrivacyTexts.h"

#include <Files/Attributes.h>
#include <PerformanceKit/AppQuitter.h>
#include <PrivacyKit/Log.h>
#include <PrivacyKit/PrivacyCleaner.h>
#include <SectionKit/DeletionServices.h>
#include <Services/Workspace.h>
#include <Text/Localized.h>

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <iterator>

namespace norvale {

using mac::localized;

namespace {

// Reads the access state at the time of the call, so a scanner has to be made anew once access
// changes. Scan and removal both get theirs here and so agree on the Home folder.
PrivacyScanner makeScanner(const AccessStore& access) {
    return {access.homeDirectory, access.fullDiskAccess() == FullDiskAccessState::granted};
}

std::set<PrivacyTraceID> removable(const PrivacyScan& scan) {
    std::set<PrivacyTraceID> traces;
    for (const PrivacySource& source : scan.sources)
        for (const PrivacyTrace& trace : source.traces)
            if (source.canRemove(trace)) traces.insert({source.id, trace.kind});
    return traces;
}

// Gives nothing when no outcome has a problem, so that no notice appears. Several problems are
// parted by a blank line.
std::optional<ModuleNoticeText> noticeOf(const std::vector<PrivacyRemovalOutcome>& outcomes) {
    std::vector<std::string> problems;
    for (const PrivacyRemovalOutcome& outcome : outcomes)
        if (auto problem = PrivacyTexts::problem(outcome)) problems.push_back(std::move(*problem));
    if (problems.empty()) return std::nullopt;
    return ModuleNoticeText{localized("Some traces were not removed"), fmt::format("{}", fmt::join(problems, "\n\n"))};
}

} // namespace

PrivacySession::PrivacySession(AccessStore& store) : access(store) { PrivacyCleaner::removeLeftoverBackups(); }

// The traces

void PrivacySession::startScan(bool logs) {
    // The flag is set here and not in the task, so a second call is turned away even before the
    // first task has run.
    if (isScanning_ || activity_->has_value()) return;
    isScanning_ = true;
    // Must come before the scanner is made, which takes over the Full Disk Access state as it is
    // then.
    access.refreshFullDiskAccess();
    // The first scan is logged in any case; later ones only on request, as the screen also scans
    // each time the app becomes active.
    scanTask_ = mac::start(runScan(logs || !scan_->has_value()));
}

mac::Task<> PrivacySession::runScan(bool logs) {
    // The scanner is built here on the main thread and moved to the worker, which so never touches
    // the access store. Until the result arrives, the previous scan stays in place for the screen.
    scan_ = co_await mac::onWorker([scanner = makeScanner(access), logs] { return scanner.scan(logs); });
    selectedSourceID = selectedSource()->id;
    // Marks outlive a scan, but only for traces that are still there and can still be removed.
    // Otherwise a removal could be asked for something the user no longer sees.
    marked.edit([&](std::set<PrivacyTraceID>& traces) {
        const auto stillThere = removable(**scan_);
        std::erase_if(traces, [&](const PrivacyTraceID& trace) { return !stillThere.contains(trace); });
    });
    isScanning_ = false;
    // Looking up the apps is done only if a browser in this scan has no known path yet. One that
    // isn't found is looked for again after the next scan.
    const bool isIconMissing = std::ranges::any_of(
        (*scan_)->sources, [&](const PrivacySource& source) { return source.bundleID && !applicationPath(source); });
    if (isIconMissing) mac::start(findBrowsers());
}

// Falls back to the first source when the chosen one is gone from the latest scan. The pointer
// leads into that scan and is no longer valid once another replaces it.
const PrivacySource* PrivacySession::selectedSource() const {
    if (!scan_->has_value() || (*scan_)->sources.empty()) return nullptr;
    const auto& sources = (*scan_)->sources;
    const auto chosen = std::ranges::find(sources, *selectedSourceID, &PrivacySource::id);
    return chosen == sources.end() ? &sources.front() : &*chosen;
}

std::optional<std::string> PrivacySession::applicationPath(const PrivacySource& source) const {
    const auto found = browserPaths_->find(source.bundleID.value_or(""));
    return found == browserPaths_->end() ? std::nullopt : std::optional(found->second);
}

// Builds a new map and swaps it in whole, so paths of browsers that are gone don't linger. If a
// browser is installed more than once, the first path found is taken.
mac::Task<> PrivacySession::findBrowsers() {
    const auto known = co_await mac::onWorker(findKnownApps);
    std::map<std::string, std::string> paths;
    for (const PrivacySource& source : (*scan_)->sources)
        if (const auto apps = known.paths(source.bundleID.value_or("")); !apps.empty())
            paths[*source.bundleID] = apps.front();
    browserPaths_ = std::move(paths);
}

void PrivacySession::setMarked(const PrivacyTraceID& trace, bool isOn) {
    marked.edit([&](std::set<PrivacyTraceID>& traces) {
        if (isOn)
            traces.insert(trace);
        else
            traces.erase(trace);
    });
}

// The removal

std::vector<OpenApp> PrivacySession::runningBrowsers(const std::set<PrivacyTraceID>& traces) const {
    // A set, because several profiles can belong to one browser: marks in two profiles with the
    // same bundle identifier still look up its running apps once.
    std::set<std::string> browsers;
    if (scan_->has_value())
        for (const PrivacySource& source : (*scan_)->sources)
            if (source.bundleID && std::ranges::count(traces, source.id, &PrivacyTraceID::sourceID) > 0)
                browsers.insert(*source.bundleID);
    std::vector<OpenApp> running;
    for (const std::string& browser : browsers)
        std::ranges::copy(AppQuitter::runningApps(browser), std::back_inserter(running));
    return running;
}

std::string PrivacySession::confirmationMessage() const {
    // The set names an app once even if two of its processes run, and puts the names in order.
    std::set<std::string> names;
    for (const OpenApp& app : runningBrowsers(marked))
        names.insert(app.displayName());
    const bool closesTabs = std::ranges::count(*marked, PrivacyTraceKind::recentTabs, &PrivacyTraceID::kind) > 0;
    return PrivacyTexts::confirmation({names.begin(), names.end()}, access.needsFolderGrants(), closesTabs);
}

void PrivacySession::remove() {
    if (activity_->has_value() || marked->empty()) return;
    // The log gets the kinds alone, not the sources they belong to. Sorting makes the line
    // independent of the order of the marks.
    std::vector<std::string_view> kinds;
    for (const PrivacyTraceID& trace : *marked)
        kinds.push_back(mac::caseName(trace.kind));
    std::ranges::sort(kinds);
    Log::privacy.info(fmt::format("Remove requested: {}", fmt::join(kinds, " ")));
    // Clears the previous outcomes, so that they aren't taken for those of the removal that starts
    // now.
    outcomes_ = std::vector<PrivacyRemovalOutcome>();
    // Set before the task starts: from here on, startScan() and remove() return at once and
    // mustFinish() is true.
    activity_ = Activity();
    // The task works on a copy, so later changes to the marks don't alter what the user has
    // confirmed.
    removalTask_ = mac::start(runRemoval(*marked));
}

/// Whoever cancels it says what is shown then: up to the removal itself, it ends without another word.
mac::Task<> PrivacySession::runRemoval(std::set<PrivacyTraceID> traces) {
    // A scan may have been running when the removal was asked for. Its result is needed to find
    // the browsers, and the closing scan would be ignored while it still ran.
    if (!scanTask_.isFinished()) co_await scanTask_;
    if (!co_await browsersHaveQuit(traces)) {
        // If the task was cancelled, cancelWaiting() has already reset the state. If a wait failed
        // by itself, nobody has, and the activity would stay set.
        if (!mac::isCancelled()) cancelWaiting(); // the system can't tell when the browser ends
        co_return;
    }

    // From here on cancelWaiting() does nothing, so a removal under way can't be broken off
    // halfway.
    hasBegunRemoving_ = true;
    activity_ = Activity();
    const PrivacyCleaner cleaner{makeScanner(access),
                                 DeletionServices::makeDeleter(DeletionScope::Home{access.homeDirectory}),
                                 DeletionServices::runningApps};
    // The worker uses the cleaner and the traces by reference. They live in this coroutine, which
    // stays suspended until the worker is done. The list of open apps is taken before the switch
    // to the worker.
    auto outcomes =
        co_await mac::onWorker([&, open = DeletionServices::runningApps()] { return cleaner.remove(traces, open); });
    hasBegunRemoving_ = false;
    removalNotice = noticeOf(outcomes);
    outcomes_ = std::move(outcomes);
    // All marks go, also those of traces that were not removed; the notice tells about these.
    marked = std::set<PrivacyTraceID>();
    // Must come before startScan(), which ignores calls while there is an activity.
    activity_ = std::nullopt;
    startScan(true);
}

// Goes through the browsers one by one and gives up at the first that doesn't quit. True means
// that all have quit and nobody has cancelled.
mac::Task<bool> PrivacySession::browsersHaveQuit(std::set<PrivacyTraceID> traces) {
    const bool asksToQuit = !access.needsFolderGrants(); // the sandbox leaves that to the user
    for (const OpenApp& app : runningBrowsers(traces)) {
        if (mac::isCancelled()) co_return false;
        activity_ = Activity{app};
        Log::privacy.info(
            fmt::format("Remove: waiting for {} pid={} to quit, request={}", app.displayName(), app.pid, asksToQuit));
        auto outcome = co_await AppQuitter::quitAndWait(app, asksToQuit);
        // If the request to quit couldn't be sent, it waits again without one, until the user
        // quits the browser.
        if (outcome == AppQuitter::Outcome::notSent) outcome = co_await AppQuitter::quitAndWait(app, false);
        if (outcome != AppQuitter::Outcome::quit) co_return false;
    }
    // Asked once more, as the user may have cancelled while the last browser was quitting.
    co_return !mac::isCancelled();
}

void PrivacySession::cancelWaiting() {
    if (!activity_->has_value() || hasBegunRemoving_) return;
    // Cancelling comes before the state is reset, so that runRemoval() finds itself cancelled and
    // doesn't reset it a second time.
    removalTask_.cancel();
    Log::privacy.info("Remove: cancelled while waiting, nothing removed");
    activity_ = std::nullopt;
    startScan(true);
}

// What only the browser itself can clear

bool PrivacySession::opensBrowserDirectly(const PrivacySource& source) const {
    const auto guide = BrowserCleanup::of(source);
    // Needs a guide with a page to open, and an app that isn't bound to folder grants. In all
    // other cases the user gets the steps to follow.
    return !access.needsFolderGrants() && guide && guide->page;
}

void PrivacySession::clearInBrowser(const PrivacySource& source) {
    if (opensBrowserDirectly(source))
        openBrowser(source);
    else
        cleanupGuideSource = source;
}

void PrivacySession::openBrowser(const PrivacySource& source) {
    if (source.bundleID) mac::start(open(source));
}

// Takes the source by value: while it waits, a new scan may replace the one the caller's reference
// leads into.
mac::Task<> PrivacySession::open(PrivacySource source) {
    // Looks the browsers up again if the path is unknown or its app has since been moved or
    // deleted.
    if (auto path = applicationPath(source); !path || !mac::folderExists(*path)) co_await findBrowsers();
    const auto app = applicationPath(source);
    if (!app) co_return;
    // Without a page the browser is merely opened, and the user follows the steps from the guide
    // dialog.
    const auto page = opensBrowserDirectly(source) ? BrowserCleanup::of(source)->page : std::nullopt;
    auto& workspace = mac::Workspace::shared();
    const auto opened = page ? workspace.openPage(*page, *app) : workspace.openApplication(*app);
    if (opened)
        Log::privacy.info(fmt::format("Open browser cleanup: {} page={} ok", *source.bundleID, page.has_value()));
    else
        Log::privacy.error(fmt::format("Open browser cleanup: {} failed ({})", *source.bundleID, opened.error()));
}

} // namespace norvale
