/*
 * Checks which of three views the scan flow shows as its two flags change. A scanning view that
 * has come up stays for at least two seconds, even if the scan ends sooner, but going back to the
 * start cuts that short.
 */
#include <CommonUI/ModuleScanFlow.h>

#include <Tasks/ContinuousClock.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <gtest/gtest.h>

using namespace norvale;
using namespace std::chrono_literals;

namespace {

enum class Phase { idle, scanning, loaded };

// Loaded has no flag of its own: the results show when the flow is neither at the start nor
// scanning.
struct Flow {
    Observed<Phase>& phase;
    View body(Context&) const {
        return ModuleScanFlow{phase == Phase::idle, phase == Phase::scanning, Text("start"), Text("scanning"),
                              Text("results")};
    }
};

struct ModuleScanFlowTest : testing::Test {
    // Must stay above the screen, whose view refers to it.
    Observed<Phase> phase = Phase::idle;
    Screen screen{Flow{phase}};

    std::string shownIn(Phase next) {
        phase = next;
        return shown();
    }
    std::string shown() {
        screen.settle();
        return screen.labels().at(0);
    }
};

} // namespace

TEST_F(ModuleScanFlowTest, AQuickScanStaysUpForTwoSeconds) {
    // Taken before the scan shows, so the time measured can't come out shorter than the time it
    // was up.
    const auto start = ContinuousClock::now();
    EXPECT_EQ(shownIn(Phase::scanning), "scanning");
    EXPECT_EQ(shownIn(Phase::loaded), "scanning");
    EXPECT_TRUE(MainQueue::runUntil([&] { return shown() == "results"; }));
    EXPECT_GE(ContinuousClock::now() - start, 2s);
    EXPECT_EQ(shownIn(Phase::scanning), "results") << "a scan that starts from the results";
}

TEST_F(ModuleScanFlowTest, GoesBackToTheStartAtOnce) {
    EXPECT_EQ(shownIn(Phase::scanning), "scanning");
    EXPECT_EQ(shownIn(Phase::loaded), "scanning");
    EXPECT_EQ(shownIn(Phase::idle), "start");
    // No hold is left over from the scan that was broken off.
    EXPECT_EQ(shownIn(Phase::loaded), "results") << "a failure before any scan";
}
