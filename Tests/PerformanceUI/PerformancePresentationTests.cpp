/*
 * Pins the sentences that turn measured figures into advice, warnings and summaries. The tests
 * build plain values by hand and pass them to the free functions of PerformancePresentation, so
 * nothing is measured and no test depends on another.
 */
#include <PerformanceUI/PerformancePresentation.h>

#include <gmock/gmock.h>

using namespace testing;

namespace norvale {
namespace {

using Kind = HeavyReason::Kind;
using namespace PerformancePresentation;

TEST(PerformancePresentation, ExplainsHeavyApps) {
    HeavyApp heavy{.app = {.name = "Mail", .awakeSeconds = 7200, .quittable = OpenApp{}}, .reasons = {{Kind::memory}}};
    EXPECT_EQ(explanation(heavy), "Quit it when you are not using it.");
    EXPECT_FALSE(suggestsRestart(heavy));

    // 3 << 20 bytes become “3 MB” and 3 * 86400 seconds “3 days”. These are the helper's own
    // figures, not those of the app.
    heavy.reasons.push_back(
        {Kind::grownHelper, {.path = "/x/Index", .memoryBytes = 3 << 20, .awakeSeconds = 3 * 86400}});
    heavy.reasons.push_back({Kind::constantCPU});
    EXPECT_EQ(explanation(heavy),
              "Its helper “Index” alone uses 3 MB and has been running for 3 days. Restarting Mail usually gives that "
              "memory back. It has been keeping the processor busy for most of the last 2 hours. It may be stuck; try "
              "restarting it.");
    EXPECT_TRUE(suggestsRestart(heavy));

    // Assigning a whole new value also drops the quittable entry, so the advice turns from
    // restarting the app to restarting the Mac.
    heavy = {.app = {.awakeSeconds = 600}, .reasons = {{Kind::constantCPU}}};
    EXPECT_THAT(explanation(heavy), EndsWith("10 minutes. If this continues, restart your Mac."));
    EXPECT_FALSE(suggestsRestart(heavy));
}

TEST(PerformancePresentation, WordsWarnings) {
    using Pressure = SystemMemory::Pressure;
    EXPECT_THAT(message(MemoryPressure{Pressure::critical}), StartsWith("Your Mac is out of free memory."));
    EXPECT_THAT(message(MemoryPressure{Pressure::warning}), StartsWith("Your Mac is getting short on memory."));
    EXPECT_THAT(message(LowDiskSpace{5'000'000'000}), StartsWith("Only 5 GB is free"));
    EXPECT_THAT(message(LongUptime{21}), StartsWith("Your Mac has not been restarted for 21 days."));
    EXPECT_EQ(message(KeepsAwake{{"Film"}}), "Film is keeping your Mac from going to sleep.");
    EXPECT_EQ(message(KeepsAwake{{"Call", "Film"}}), "Call and Film are keeping your Mac from going to sleep.");
}

TEST(PerformancePresentation, WordsFigures) {
    // Durations are cut down, not rounded: 119 seconds are one short of 2 minutes and give “1
    // minute”, 86399 are one short of a day and give “23 hours”.
    EXPECT_EQ(durationText(59), "Less than a minute");
    EXPECT_EQ(durationText(119), "1 minute");
    EXPECT_EQ(durationText(86399), "23 hours");
    EXPECT_EQ(durationText(86400), "1 day");
    EXPECT_EQ(summary({}), "What slows your Mac down, and what you can do about it");
    SystemMemory memory{.totalBytes = std::int64_t(16) << 30, .pressure = SystemMemory::Pressure::normal};
    EXPECT_EQ(summary(memory), "Memory is fine · 16 GB installed · Zero kB moved to disk");
    // With the pressure unknown, the summary names the memory without judging it.
    memory.pressure.reset();
    EXPECT_THAT(summary(memory), StartsWith("Memory · "));
}

TEST(PerformancePresentation, SaysHowMuchMemoryCameBack) {
    // Zero is a measured value and is shown; an empty one means that there is no figure, which
    // drops the memory sentence.
    EXPECT_EQ(hasQuit("Mail", false, 2 << 20, 0).notice, "Mail quit. Its memory went from 2 MB to Zero kB.");
    EXPECT_EQ(hasQuit("Mail", true, {}, 5).notice, "Mail was restarted.");
    EXPECT_EQ(hasQuit("Mail", false, 2 << 20, {}).notice, "Mail quit.");
}

} // namespace
} // namespace norvale
