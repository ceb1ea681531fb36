/*
 * Turns a measurement into lines of text for the performance channel: the scan, the memory, the
 * largest apps, the features and the sleep blockers, in that order. Small functions write one line
 * or part of a line each, and logSnapshot puts them together. Optional figures that are absent
 * appear as "unavailable", so they can't be taken for zero.
 */
#include "SnapshotLog.h"

#include "Log.h"

#include <Data/CaseNames.h>
#include <Text/Lists.h>

#include <fmt/format.h>

#include <algorithm>

namespace norvale {
namespace {

// Limits the log's length. The snapshot lists the largest memory first, so the apps left out are
// the smallest.
constexpr std::size_t mostApps = 15;
constexpr const char* unavailable = "unavailable";

// The shift divides by 1048576 and drops the rest: 1500000 bytes give 1MB.
std::string megabytes(std::int64_t bytes) { return fmt::format("{}MB", bytes >> 20); }

// Turns seconds into minutes and cores into percent: 5400 processor seconds show as 90min, a
// current use of 1.5 as 150.0%.
std::string summary(const Load& load) {
    return fmt::format("memory={} cpuTotal={:.0f}min cpuNow={:.1f}% processes={}", megabytes(load.memoryBytes),
                       load.cpuSeconds / 60, load.currentCPU * 100, load.processCount);
}

// The gap between processes and readable is what couldn't be measured. With list=false, both count
// open apps only.
std::string scanLine(const PerformanceSnapshot& snapshot) {
    return fmt::format("Scan: processes={} readable={} list={} unmeasuredApps={} duration={} seconds boot={}",
                       snapshot.processCount, snapshot.readableCount, snapshot.hasProcessList,
                       snapshot.unmeasuredApps.size(), std::chrono::duration<double>(snapshot.duration).count(),
                       snapshot.bootDate ? mac::logTimestamp(*snapshot.bootDate) : unavailable);
}

const char* pressureText(std::optional<SystemMemory::Pressure> pressure) {
    if (!pressure) return unavailable;
    switch (*pressure) {
    case SystemMemory::Pressure::normal: return "normal";
    case SystemMemory::Pressure::warning: return "warning";
    case SystemMemory::Pressure::critical: break;
    }
    return "critical";
}

std::string memoryLine(const std::optional<SystemMemory>& memory) {
    if (!memory) return fmt::format("Memory: {}", unavailable);
    return fmt::format("Memory: total={} compressed={} swap={} pressure={}", megabytes(memory->totalBytes),
                       megabytes(memory->compressedBytes), megabytes(memory->swapUsedBytes),
                       pressureText(memory->pressure));
}

std::string appLine(const AppLoad& app) {
    return fmt::format("App: \"{}\" {} heaviest={} {} system={} canQuit={}", app.name, summary(app.load),
                       app.heaviestProcess.name(), megabytes(app.heaviestProcess.memoryBytes), app.isSystem,
                       app.quittable.has_value());
}

// An absent list and an empty one differ: the first gives "unavailable", the second adds no text,
// as nothing keeps the Mac awake.
std::string blockersLine(const std::optional<std::vector<SleepBlocker>>& blockers) {
    std::vector<std::string> texts;
    if (!blockers) texts.emplace_back(unavailable);
    // value_or returns a new vector, which the loop keeps alive until it ends.
    for (const SleepBlocker& blocker : blockers.value_or(std::vector<SleepBlocker>()))
        texts.push_back(fmt::format("{} ({})", blocker.name, blocker.reason));
    return "Sleep blockers: " + mac::joinedTexts(texts, ", ");
}

} // namespace

void logSnapshot(const PerformanceSnapshot& snapshot) {
    const auto& log = Log::performance;
    log.info(scanLine(snapshot));
    log.info(memoryLine(snapshot.memory));
    // Stops at the end of the list when there are fewer apps than the limit.
    for (std::size_t i = 0; i < std::min(mostApps, snapshot.apps.size()); ++i)
        log.info(appLine(snapshot.apps[i]));
    for (const FeatureLoad& feature : snapshot.features)
        log.info(fmt::format("Feature: {} {}", mac::caseName(feature.feature), summary(feature.load)));
    log.info(blockersLine(snapshot.sleepBlockers));
}

} // namespace norvale
