/*
 * Checks how measured processes are gathered into apps, which apps are offered for quitting, and
 * how current processor use follows from two measurements. The helpers build a process table from
 * short lines, and the tests compare the resulting apps by id, sums and order. No real process is
 * measured, so the numbers are exact.
 */
#include <PerformanceKit/AppGrouping.h>
#include <PerformanceKit/ProcessSampler.h>

#include <gmock/gmock.h>

using namespace testing;

namespace norvale {
namespace {

AppGrouping::ProcessTable table(const std::vector<ProcessLoad>& processes) {
    AppGrouping::ProcessTable table;
    for (const ProcessLoad& process : processes)
        table.emplace(process.pid, process);
    return table;
}

// The time awake equals the pid, so a test can tell from an app's time which process it came from.
ProcessLoad process(pid_t pid, pid_t parent, std::string path, std::int64_t memory = 10) {
    return {.pid = pid, .parent = parent, .path = std::move(path), .memoryBytes = memory, .awakeSeconds = double(pid)};
}

std::vector<std::string> ids(const std::vector<AppLoad>& apps) {
    std::vector<std::string> ids;
    std::ranges::transform(apps, std::back_inserter(ids), &AppLoad::id);
    return ids;
}

TEST(AppGrouping, WhatAnAppStartsBelongsToIt) {
    const std::string terminal = "/Applications/Terminal.app";
    // zsh and the tool reach Terminal through their parents 11 and 10: 5 + 30 + 1 = 36. The two
    // services share a path and become one entry of 14. Processes 30 and 31 name each other as
    // parent, so following parents has to end there, and both stay on their own.
    const auto apps = AppGrouping::appLoads(table({
                                                process(10, 1, terminal + "/Contents/MacOS/Terminal", 5),
                                                process(11, 10, "/bin/zsh", 30),
                                                process(12, 11, "/usr/local/bin/tool", 1),
                                                process(20, 1, "/usr/libexec/service", 7),
                                                process(21, 1, "/usr/libexec/service", 7),
                                                process(30, 31, "/opt/one", 14), // each other's parent
                                                process(31, 30, "/opt/other", 1),
                                            }),
                                            {{99, "/Applications/Mail.app"}, {10, terminal}, {13, terminal}},
                                            "/Applications/Norvale.app");

    ASSERT_THAT(ids(apps), ElementsAre(terminal, "/opt/one", "/usr/libexec/service", "/opt/other"));
    EXPECT_EQ(apps[0].name, "Terminal");
    EXPECT_EQ(apps[0].load.memoryBytes, 36);
    EXPECT_EQ(apps[0].load.processCount, 3u);
    EXPECT_EQ(apps[0].heaviestProcess.name(), "zsh");
    // The longest time among 10, 11 and 12, not their sum.
    EXPECT_EQ(apps[0].awakeSeconds, 12);
    EXPECT_EQ(apps[0].quittable, (OpenApp{10, terminal}));
    EXPECT_FALSE(apps[0].isSystem);
    EXPECT_TRUE(apps[2].isSystem);
    EXPECT_EQ(apps[2].load.processCount, 2u);
}

TEST(AppGrouping, OffersNeitherThisAppNorTheSystemsForQuitting) {
    const std::string own = "/Applications/Norvale.app", finder = "/System/Library/CoreServices/Finder.app";
    const std::vector<OpenApp> open{{1, own}, {2, finder}, {3, "/Applications/b10.app"}, {4, "/Applications/B9.app"}};
    const auto apps = AppGrouping::appLoads(
        table({process(1, 0, own + "/Contents/MacOS/x"), process(2, 0, finder + "/Contents/MacOS/x")}), open, own);
    EXPECT_THAT(apps, Each(Field(&AppLoad::quittable, std::nullopt)));
    // With nothing measured, the open apps remain except this one and Finder. B9 comes before b10;
    // ignoring case but comparing digit by digit would turn them round.
    EXPECT_THAT(AppGrouping::unmeasuredApps({}, open, own), ElementsAre(open[3], open[2]));
}

TEST(ProcessSampler, TellsWhatIsUsedNow) {
    using ProcessSampler::currentCPU;
    const ProcessSampler::Sample before{{7, {.cpuSeconds = 10, .start = 5, .time = 100}}};
    // 4.5 seconds of processor time within 3 seconds make 1.5, more than one full core. The start
    // time must match too, since a pid can be given to another program.
    EXPECT_DOUBLE_EQ(currentCPU(before, 7, {.cpuSeconds = 14.5, .start = 5, .time = 103}), 1.5);
    EXPECT_EQ(currentCPU(before, 7, {.cpuSeconds = 14.5, .start = 6, .time = 103}), 0) << "another program";
    EXPECT_EQ(currentCPU(before, 8, {.cpuSeconds = 14.5, .start = 5, .time = 103}), 0) << "a new one";
}

} // namespace
} // namespace norvale
