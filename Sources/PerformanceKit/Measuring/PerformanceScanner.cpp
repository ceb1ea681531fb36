/*
 * Measures processes, memory, disk and sleep blockers and puts them into one snapshot. Current
 * processor use can only be told from two samples, so measure takes a Beginning on a worker,
 * sleeps for the interval, and has finish sample the same process numbers again. finish then
 * groups the loads by app, adds the system's figures and logs the result.
 */
#include "PerformanceScanner.h"

#include "AppGrouping.h"
#include "ProcessSampler.h"
#include "SnapshotLog.h"

#include <Services/Bundle.h>
#include <Services/Process.h>
#include <Services/RunningApplications.h>
#include <Services/SystemFigures.h>

#include <algorithm>
#include <iterator>

namespace norvale::PerformanceScanner {
namespace {

using ProcessSampler::Sample;

constexpr auto interval = std::chrono::seconds(3);

/// What is known before the wait. Programs started later don't count.
struct Beginning {
    std::chrono::steady_clock::time_point time = std::chrono::steady_clock::now();
    std::vector<mac::RunningApplication> running = mac::runningApplications();
    std::vector<pid_t> pids = mac::ProcessList::allPIDs();
    // Members are initialized in the order of declaration, so this sees the list as the system
    // gave it, before the constructor may fill it from the open apps. It has to stay between pids
    // and the constructor's work.
    bool hasProcessList = !pids.empty();
    Sample sample;

    Beginning() {
        // Without a process list, the open apps' numbers are sampled instead. hasProcessList stays
        // false, though pids is no longer empty.
        if (!hasProcessList) std::ranges::transform(running, std::back_inserter(pids), &mac::RunningApplication::pid);
        sample = ProcessSampler::sample(pids);
    }
};

// Falls back on the path noted for an open app before the wait. A process with neither is left out
// of the measurement.
std::optional<std::string> pathOf(pid_t pid, const std::vector<mac::RunningApplication>& running) {
    if (auto path = mac::ProcessList::shownExecutablePath(pid)) return path;
    const auto app = std::ranges::find(running, pid, &mac::RunningApplication::pid);
    return app != running.end() ? std::optional(app->executablePath) : std::nullopt;
}

std::vector<ProcessLoad> processLoads(const Beginning& beginning) {
    std::vector<ProcessLoad> processes;
    // Takes the second sample. A process that has ended since the first gives no usage and drops
    // out, so fewer loads can come back than there are numbers.
    for (const auto& [pid, now] : ProcessSampler::sample(beginning.pids))
        if (auto path = pathOf(pid, beginning.running))
            processes.push_back({.pid = pid,
                                 .parent = mac::ProcessList::parentPID(pid).value_or(0),
                                 .path = std::move(*path),
                                 .memoryBytes = now.memoryBytes,
                                 .cpuSeconds = now.cpuSeconds,
                                 .currentCPU = ProcessSampler::currentCPU(beginning.sample, pid, now),
                                 .awakeSeconds = std::max(now.time - now.start, 0.0)});
    return processes;
}

std::vector<OpenApp> openApps(const std::vector<mac::RunningApplication>& running) {
    std::vector<OpenApp> apps;
    for (const auto& app : running)
        if (app.isRegular) apps.push_back({app.pid, app.bundlePath});
    return apps;
}

PerformanceSnapshot finish(const Beginning& beginning) {
    const auto processes = processLoads(beginning);
    AppGrouping::ProcessTable table;
    // The table serves to look up parents by number; the plain list goes to featureLoads. A
    // process can therefore count both for an app and for a feature.
    for (const ProcessLoad& process : processes)
        table.emplace(process.pid, process);
    const auto open = openApps(beginning.running);
    const std::string& ownBundle = mac::Bundle::main().path();

    // The initializers run in the order written. The duration comes last, so it covers the
    // gathering of all the other figures, but not the logging.
    PerformanceSnapshot snapshot{.apps = AppGrouping::appLoads(table, open, ownBundle),
                                 .unmeasuredApps = AppGrouping::unmeasuredApps(table, open, ownBundle),
                                 .features = featureLoads(processes),
                                 .memory = SystemMemory::current(),
                                 .disk = VolumeUsage::of("/"),
                                 .bootDate = mac::bootDate(),
                                 .awakeSeconds = mac::awakeTime().count(),
                                 .sleepBlockers = SleepBlocker::current(),
                                 .processCount = beginning.pids.size(),
                                 .readableCount = processes.size(),
                                 .hasProcessList = beginning.hasProcessList,
                                 .duration = std::chrono::steady_clock::now() - beginning.time};
    logSnapshot(snapshot);
    return snapshot;
}

} // namespace

mac::Task<std::optional<PerformanceSnapshot>> measure() {
    const auto beginning = co_await mac::onWorker([] { return Beginning(); });
    co_await mac::sleepFor(interval);
    // A cancelled task stops here, before the second sample, and logs nothing.
    if (mac::isCancelled()) co_return std::nullopt;
    // The reference stays valid because the coroutine keeps beginning until the awaited worker is
    // done.
    co_return co_await mac::onWorker([&] { return finish(beginning); });
}

} // namespace norvale::PerformanceScanner
