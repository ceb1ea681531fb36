/*
 * Feeds made-up measurements to the advisor and checks which apps, features and warnings it
 * reports. Values lie exactly on a limit or just beside it, so a shifted limit or a changed
 * comparison makes a test fail. heavyApp() is the starting point that meets all conditions, and
 * reasons() reduces the advice to the kinds that the table of cases lists. The last tests cover
 * the grouping of system programs, sleep blockers and memory pressure.
 */
#include <PerformanceKit/PerformanceAdvisor.h>

#include <gmock/gmock.h>

using namespace testing;

namespace norvale {
namespace {

using Kind = HeavyReason::Kind;
using Pressure = SystemMemory::Pressure;

// 5% is 858993459.2, cut to a whole number. An app with exactly this much counts as heavy; one
// byte less doesn't.
constexpr std::int64_t total = 17179869184, threshold = 858993459; // 16 GiB and 5% of it
constexpr double day = 86400;

/// An app with a large old helper and a busy processor.
AppLoad heavyApp() {
    const std::string path = "/Applications/Mail.app";
    // One day of processor time in two days awake is an average of 0.5, the same as the current
    // use. The helper has the full threshold by itself and has been awake for just a day.
    return {
        .id = path,
        .load = {.memoryBytes = threshold, .cpuSeconds = day, .currentCPU = 0.5},
        .heaviestProcess = {.path = path + "/Contents/Helpers/Index", .memoryBytes = threshold, .awakeSeconds = day},
        .awakeSeconds = 2 * day,
        .quittable = OpenApp{1, path}};
}

std::vector<Kind> reasons(const AppLoad& app) {
    // The snapshot has this one app, so an empty result means that the advisor doesn't mention it.
    PerformanceSnapshot snapshot{.apps = {app}, .memory = SystemMemory{.totalBytes = total}};
    std::vector<Kind> kinds;
    for (const HeavyApp& heavy : PerformanceAdvisor::heavyApps(snapshot, "/Applications/Norvale.app"))
        std::ranges::transform(heavy.reasons, std::back_inserter(kinds), &HeavyReason::kind);
    return kinds;
}

TEST(PerformanceAdvisor, SaysWhyAnAppIsHeavy) {
    struct Case {
        const char* what;
        std::function<void(AppLoad&)> change;
        std::vector<Kind> reasons;
    };
    using enum HeavyReason::Kind;
    // Some results need more than the changed value. Below the memory threshold the helper isn't
    // mentioned either, though its own memory is unchanged. An app that can't be quit keeps its
    // memory reason but loses the helper. For processor use, both the average and the present must
    // reach 0.5: 86399 of 172800 seconds is too little, and so is 0.49 now. At 599 seconds awake
    // an app gets no reason, however high its average.
    const Case cases[] = {
        {"all three", [](AppLoad&) {}, {memory, grownHelper, constantCPU}},
        {"light", [](AppLoad& app) { app.load.memoryBytes = threshold - 1; }, {constantCPU}},
        {"a system program", [](AppLoad& app) { app.quittable.reset(), app.isSystem = true; }, {constantCPU}},
        {"can't be quit", [](AppLoad& app) { app.quittable.reset(); }, {memory, constantCPU}},
        {"the app itself has grown",
         [](AppLoad& app) { app.heaviestProcess.path = app.id + "/Contents/MacOS/Mail"; },
         {memory, constantCPU}},
        {"young helper", [](AppLoad& app) { app.heaviestProcess.awakeSeconds = day - 1; }, {memory, constantCPU}},
        {"busy only now", [](AppLoad& app) { app.load.cpuSeconds = day - 1; }, {memory, grownHelper}},
        {"busy only before", [](AppLoad& app) { app.load.currentCPU = 0.49; }, {memory, grownHelper}},
        {"just started", [](AppLoad& app) { app.awakeSeconds = 599, app.load.memoryBytes = 0; }, {}},
        {"this app", [](AppLoad& app) { app.id = "/Applications/Norvale.app"; }, {}},
    };
    for (const Case& each : cases) {
        // A fresh app for each case, so that changes don't add up.
        AppLoad app = heavyApp();
        each.change(app);
        EXPECT_EQ(reasons(app), each.reasons) << each.what;
    }
}

TEST(PerformanceAdvisor, MentionsFeaturesThatUseMuchAndCanBeTurnedOff) {
    // The wallpaper has 2% of the memory and Spotlight 1 of 100 seconds, which is enough; 0.9
    // seconds is not. Photo analysis is left out in spite of its 50 seconds.
    PerformanceSnapshot snapshot{.features = {{SystemFeature::animatedWallpaper, {.memoryBytes = total / 50}},
                                              {SystemFeature::spotlight, {.cpuSeconds = 1}},
                                              {SystemFeature::siriAndIntelligence, {.cpuSeconds = 0.9}},
                                              {SystemFeature::photoAnalysis, {.cpuSeconds = 50}}},
                                 .memory = SystemMemory{.totalBytes = total},
                                 .awakeSeconds = 100};
    EXPECT_THAT(PerformanceAdvisor::notableFeatures(snapshot), ElementsAre(snapshot.features[0], snapshot.features[1]));
    // Without time awake there is no share to work out, and then even the wallpaper with its
    // unchanged memory goes unmentioned.
    snapshot.awakeSeconds = 0;
    EXPECT_THAT(PerformanceAdvisor::notableFeatures(snapshot), IsEmpty());
}

TEST(PerformanceAdvisor, WarnsAboutTheWholeMac) {
    // One moment for both the start dates and the advisor, so that 14 days are exactly 14 days.
    const auto now = mac::now();
    const auto warnings = [&](const PerformanceSnapshot& snapshot) {
        return PerformanceAdvisor::warnings(snapshot, now);
    };
    using std::chrono::hours;
    // 99 of 1000 free is below a tenth, and 14 full days are long enough. Film blocks sleep twice
    // but is named once, and the names come sorted.
    EXPECT_THAT(warnings({.memory = SystemMemory{.pressure = Pressure::critical},
                          .disk = VolumeUsage(1000, 50, 99, {}),
                          .bootDate = now - hours(14 * 24),
                          .sleepBlockers = {{{1, "Film", ""}, {1, "Film", "Sound"}, {2, "Call", ""}}}}),
                ElementsAre(MemoryPressure{Pressure::critical}, LowDiskSpace{99}, LongUptime{14},
                            KeepsAwake{{"Call", "Film"}}));
    // The same values one step to the other side: 100 free and an hour less than 14 days give no
    // warning.
    EXPECT_THAT(warnings({.memory = SystemMemory{.pressure = Pressure::normal},
                          .disk = VolumeUsage(1000, 50, 100, {}),
                          .bootDate = now - hours(14 * 24 - 1),
                          .sleepBlockers = std::vector<SleepBlocker>()}),
                IsEmpty());
}

TEST(SystemFeature, CountsOnlyTheSystemsPrograms) {
    // Both system paths count for Spotlight: 3 + 4 = 7 in two processes. Programs of the same name
    // in other folders don't, however large they are.
    const auto loads = featureLoads({{.path = "/System/Library/Metadata/mds", .memoryBytes = 3},
                                     {.path = "/usr/libexec/mdworker", .memoryBytes = 4},
                                     {.path = "/usr/local/bin/mdworker", .memoryBytes = 100},
                                     {.path = "/Users/ann/mds", .memoryBytes = 100}});
    EXPECT_THAT(loads, ElementsAre(FeatureLoad{SystemFeature::spotlight, {.memoryBytes = 7, .processCount = 2}}));
}

TEST(SleepBlocker, IsKnownByItsApp) {
    // Process 1 runs inside Player.app and gets that name; its background task doesn't count as a
    // blocker. Process 2 is a system program and is left out. Process 3 has no known path, so its
    // number serves as the name.
    const std::vector<mac::PowerAssertion> assertions{
        {1, "PreventUserIdleSystemSleep", "Film"}, {1, "NoDisplaySleepAssertion", ""},
        {1, "BackgroundTask", "Updating"},         {2, "PreventUserIdleSystemSleep", "Backup"},
        {3, "PreventUserIdleSystemSleep", "?"},
    };
    const auto pathOf = [](pid_t pid) -> std::optional<std::string> {
        if (pid == 3) return {};
        return pid == 1 ? "/Applications/Player.app/Contents/Helpers/Sound" : "/usr/libexec/backupd";
    };
    EXPECT_THAT(
        SleepBlocker::among(assertions, pathOf),
        ElementsAre(SleepBlocker{1, "Player", "Film"}, SleepBlocker{1, "Player", ""}, SleepBlocker{3, "pid 3", "?"}));
}

TEST(SystemMemory, KnowsTheSystemsLevels) {
    // A value between the known levels gives nothing; it isn't rounded to a neighbour.
    EXPECT_EQ(SystemMemory::pressureOf(4), Pressure::critical);
    EXPECT_EQ(SystemMemory::pressureOf(3), std::nullopt);
}

} // namespace
} // namespace norvale
