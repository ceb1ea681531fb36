/*
 * Applies fixed thresholds to a snapshot and picks out the apps, features and warnings worth
 * showing. It keeps no state and measures nothing, so the same snapshot and time give the same
 * result. A figure missing from the snapshot means no finding, not an error.
 */
#include "PerformanceAdvisor.h"

#include <Files/Path.h>

#include <algorithm>
#include <iterator>
#include <set>

namespace norvale::PerformanceAdvisor {
namespace {

constexpr double day = 86400;
// Of the installed memory: with 16 GB, an app counts as heavy from 0.8 GB.
constexpr double heavyMemoryShare = 0.05;

// What keeps a processor busy: now, and on average for long enough.
constexpr double busyCPU = 0.5;
constexpr double busySeconds = 600;

constexpr double notableCPUShare = 0.01, notableMemoryShare = 0.015;
constexpr double lowDiskShare = 0.1;
constexpr std::int64_t mostDaysWithoutRestart = 13;

// An executable directly in the app's Contents/MacOS is taken for the app itself, not for a
// helper. The process must reach the threshold alone, not just together with the rest of the app.
bool isGrownHelper(const ProcessLoad& process, const AppLoad& app, std::int64_t threshold) {
    return app.quittable && mac::parent(process.path) != app.id + "/Contents/MacOS" &&
           process.memoryBytes >= threshold && process.awakeSeconds >= day;
}

// Both figures must be high: 400 CPU seconds in 600 awake ones are not enough if the app now uses
// 0.1. Checking awakeSeconds first also keeps the division away from zero.
bool isBusy(const AppLoad& app) {
    return app.awakeSeconds >= busySeconds && app.load.currentCPU >= busyCPU &&
           app.load.cpuSeconds / app.awakeSeconds >= busyCPU;
}

// grownHelper comes only together with memory and right after it; constantCPU is independent of
// both and applies to system processes too.
std::vector<HeavyReason> reasons(const AppLoad& app, std::int64_t threshold) {
    using enum HeavyReason::Kind;
    std::vector<HeavyReason> found;
    if (!app.isSystem && app.load.memoryBytes >= threshold) {
        found.push_back({memory});
        if (isGrownHelper(app.heaviestProcess, app, threshold)) found.push_back({grownHelper, app.heaviestProcess});
    }
    if (isBusy(app)) found.push_back({constantCPU});
    return found;
}

std::vector<std::string> names(const std::vector<SleepBlocker>& blockers) {
    // The set drops repeated names, as a program may hold several assertions, and puts the rest in
    // order.
    std::set<std::string> names;
    for (const SleepBlocker& blocker : blockers)
        names.insert(blocker.name);
    return {names.begin(), names.end()};
}

} // namespace

// The result keeps the order of snapshot.apps; nothing is sorted here.
std::vector<HeavyApp> heavyApps(const PerformanceSnapshot& snapshot, const std::string& excludedID) {
    if (!snapshot.memory) return {};
    const auto threshold = static_cast<std::int64_t>(double(snapshot.memory->totalBytes) * heavyMemoryShare);
    std::vector<HeavyApp> heavy;
    for (const AppLoad& app : snapshot.apps) {
        if (app.id == excludedID) continue;
        if (auto why = reasons(app, threshold); !why.empty()) heavy.push_back({app, std::move(why)});
    }
    return heavy;
}

std::vector<FeatureLoad> notableFeatures(const PerformanceSnapshot& snapshot) {
    std::vector<FeatureLoad> notable;
    if (!snapshot.memory || snapshot.awakeSeconds <= 0) return notable;
    // Without a settings page a feature is left out, however much it uses. Otherwise one share is
    // enough: 360 CPU seconds in 36000 awake ones are 0.01 and just count.
    std::ranges::copy_if(snapshot.features, std::back_inserter(notable), [&](const FeatureLoad& feature) {
        const double memory = double(feature.load.memoryBytes) / double(snapshot.memory->totalBytes);
        return settingsURL(feature.feature) &&
               (feature.load.cpuSeconds / snapshot.awakeSeconds >= notableCPUShare || memory >= notableMemoryShare);
    });
    return notable;
}

std::vector<PerformanceWarning> warnings(const PerformanceSnapshot& snapshot, mac::Date now) {
    std::vector<PerformanceWarning> found;
    using enum SystemMemory::Pressure;
    // An unknown pressure equals neither level and so gives no warning.
    if (snapshot.memory && (snapshot.memory->pressure == warning || snapshot.memory->pressure == critical))
        found.push_back(MemoryPressure{*snapshot.memory->pressure});

    const auto& disk = snapshot.disk;
    if (disk && double(disk->availableForImportantUsage) < double(disk->total) * lowDiskShare)
        found.push_back(LowDiskSpace{disk->availableForImportantUsage});

    if (snapshot.bootDate) {
        // The cast drops the part of a day: 13 days and 23 hours count as 13 and give no warning,
        // 14 full days do.
        const auto days = std::chrono::duration_cast<std::chrono::days>(now - *snapshot.bootDate).count();
        if (days > mostDaysWithoutRestart) found.push_back(LongUptime{days});
    }
    if (snapshot.sleepBlockers && !snapshot.sleepBlockers->empty())
        found.push_back(KeepsAwake{names(*snapshot.sleepBlockers)});
    return found;
}

} // namespace norvale::PerformanceAdvisor
