#include "PerformanceSession.h"

#include <CoreKit/AppBundlePath.h>
#include <LoginItemsKit/RunningPrograms.h>
#include <PerformanceKit/AppQuitter.h>
#include <PerformanceKit/PerformanceAdvisor.h>
#include <Services/Bundle.h>
#include <Services/Workspace.h>

#include <algorithm>
#include <tuple>
#include <unordered_map>

namespace norvale {

using PerformancePresentation::QuitReport;

PerformanceSession::PerformanceSession(AccessStore& access, std::shared_ptr<LaunchAgentSwitching> agentSwitch,
                                       Measuring measuring) :
    loginItems(access, std::move(agentSwitch)), measuring_(std::move(measuring)) {}

// The measurement

void PerformanceSession::startMeasuring() {
    if (isMeasuring()) return;
    isMeasuring_ = true; // at once: a second click may come before the task begins
    notice_ = std::nullopt;
    loginItems.refresh();
    measureTask_ = mac::start(measure());
}

/// Answers whether there is a new snapshot. Without one, the last stays.
mac::Task<bool> PerformanceSession::measure() {
    isMeasuring_ = true;
    auto measured = co_await measuring_();
    const bool isComplete = measured.has_value();
    if (isComplete) snapshot_ = std::move(measured);
    isMeasuring_ = false;
    co_return isComplete;
}

namespace {

struct PresentState {
    std::optional<VolumeUsage> disk = VolumeUsage::of("/");
    std::optional<std::vector<SleepBlocker>> sleepBlockers = SleepBlocker::current();
    std::vector<mac::RunningApplication> apps = mac::runningApplications();
    RunningPrograms programs = RunningPrograms::current();

    bool isRunning(const AppLoad& app) const {
        if (!app.quittable) return programs.paths.contains(app.heaviestProcess.path);
        return std::ranges::any_of(apps, [&](const mac::RunningApplication& open) {
            return open.pid == app.quittable->pid && open.bundlePath == app.quittable->bundlePath;
        });
    }
};

} // namespace

mac::Task<> PerformanceSession::catchUp() {
    if (!snapshot()) co_return;
    const auto now = co_await mac::onWorker([] { return PresentState(); });
    if (mac::isCancelled() || isMeasuring()) co_return;
    snapshot_.edit([&](auto& known) {
        known->disk = now.disk;
        known->sleepBlockers = now.sleepBlockers;
        std::erase_if(known->apps, [&](const AppLoad& app) { return !now.isRunning(app); });
        std::erase_if(known->unmeasuredApps, [&](const OpenApp& app) {
            return std::ranges::count(now.apps, app.bundlePath, &mac::RunningApplication::bundlePath) == 0;
        });
    });
}

std::vector<HeavyApp> PerformanceSession::findHeavyApps() const {
    if (!snapshot()) return {};
    return PerformanceAdvisor::heavyApps(*snapshot(), mac::Bundle::main().path());
}

std::vector<PerformanceWarning> PerformanceSession::warnings() const {
    if (!snapshot()) return {};
    return PerformanceAdvisor::warnings(*snapshot(), mac::now());
}

// What starts by itself

namespace {

bool isOwnService(const LoginItem& item) {
    const auto own = mac::Bundle::main().identifier();
    return own && item.label && item.label->starts_with(*own + ".");
}

/// The app that an item's load is counted under.
std::optional<std::string> appOf(const LoginItem& item) {
    const auto& path = item.application ? item.application : item.program;
    return path ? std::optional(AppBundlePath::bundlePath(*path).value_or(*path)) : std::nullopt;
}

std::int64_t memory(const PerformanceSession::StartupEntry& entry) { return entry.load ? entry.load->memoryBytes : 0; }

bool isBefore(const PerformanceSession::StartupEntry& left, const PerformanceSession::StartupEntry& right) {
    return std::tuple(!left.isNew, -memory(left), std::string_view(left.item.name)) <
           std::tuple(!right.isNew, -memory(right), std::string_view(right.item.name));
}

} // namespace

std::vector<PerformanceSession::StartupEntry> PerformanceSession::findStartupEntries() const {
    if (!loginItems.scan()) return {};
    std::unordered_map<std::string, Load> loads;
    if (snapshot())
        for (const AppLoad& app : snapshot()->apps)
            loads.emplace(app.id, app.load);

    std::vector<StartupEntry> entries;
    for (const LoginItem& item : loginItems.scan()->items) {
        const bool isOn = item.state == LoginItemState::on || loginItems.changedIDs().contains(item.id);
        if (!isOn || item.isBroken || isOwnService(item)) continue;
        StartupEntry entry{item, {}, loginItems.isNew(item)};
        if (const auto app = item.isRunning ? appOf(item) : std::nullopt)
            if (const auto load = loads.find(*app); load != loads.end()) entry.load = load->second;
        entries.push_back(std::move(entry));
    }
    std::ranges::stable_sort(entries, isBefore);
    return entries;
}

// Quitting apps

void PerformanceSession::confirmQuit(const QuitRequest& request) {
    if (activeQuit()) return;
    activeQuit_ = request;
    notice_ = std::nullopt;
    problemNotice = std::nullopt;
    quitTask_ = mac::start(runQuit(request, memoryOf(request.app)));
}

mac::Task<> PerformanceSession::runQuit(QuitRequest request, std::optional<std::int64_t> memoryBefore) {
    auto report = co_await quit(request, memoryBefore);
    notice_ = std::move(report.notice);
    problemNotice = std::move(report.problem);
    activeQuit_ = std::nullopt;
}

mac::Task<QuitReport> PerformanceSession::quit(QuitRequest request, std::optional<std::int64_t> memoryBefore) {
    const std::string name = request.app.displayName();
    const auto outcome = co_await AppQuitter::quitAndWait(request.app, true);
    if (outcome == AppQuitter::Outcome::notSent) co_return PerformancePresentation::couldNotQuit(name);
    if (outcome == AppQuitter::Outcome::cancelled) co_return PerformancePresentation::mayStillBeOpen(name);
    if (request.reopens && !co_await AppQuitter::reopen(request.app))
        co_return PerformancePresentation::didNotOpenAgain(name);

    // A measurement under way may have counted the app before it quit.
    while (!measureTask_.isFinished())
        co_await measureTask_;
    const bool isMeasured = co_await measure();
    loginItems.refresh();
    co_return PerformancePresentation::hasQuit(name, request.reopens, memoryBefore,
                                               isMeasured ? memoryOf(request.app) : std::nullopt);
}

/// 0 for an app that the snapshot doesn't have, nothing without a snapshot.
std::optional<std::int64_t> PerformanceSession::memoryOf(const OpenApp& app) const {
    if (!snapshot()) return {};
    const auto found = std::ranges::find(snapshot()->apps, app.bundlePath, &AppLoad::id);
    return found != snapshot()->apps.end() ? found->load.memoryBytes : 0;
}

void PerformanceSession::openSettings(SystemFeature feature) {
    if (const auto url = settingsURL(feature)) mac::Workspace::shared().openURL(*url);
}

} // namespace norvale
