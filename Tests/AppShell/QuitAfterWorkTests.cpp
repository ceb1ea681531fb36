/*
 * Checks that quitting waits for running removals, asks them once to stop, and is called back
 * after the last has ended.
 */
#include <AppShell/QuitAfterWork.h>
#include <Tasks/MainQueue.h>
#include <Tasks/Observed.h>

#include <gtest/gtest.h>

namespace norvale {
namespace {

struct Removal : RunningWork {
    mac::Observed<bool> isRunning;
    int stops = 0;
    explicit Removal(bool runs) : isRunning(runs) {}
    bool mustFinish() const override { return isRunning; }
    void stopEarly() override { ++stops; }
};

TEST(QuitAfterWork, WaitsUntilEveryRemovalHasEnded) {
    Removal first(true), second(true), idle(false);
    int quits = 0;
    // The gate is given no removals, so it has to find them through their base RunningWork.
    QuitAfterWork gate([&] { ++quits; });

    EXPECT_FALSE(gate.mayQuitNow());
    EXPECT_EQ(first.stops, 1);
    EXPECT_EQ(second.stops, 1);
    EXPECT_EQ(idle.stops, 0);

    first.isRunning = false;
    // Lets the gate react to the change before the count is read.
    mac::MainQueue::turn();
    EXPECT_EQ(quits, 0);
    second.isRunning = false;
    mac::MainQueue::turn();
    EXPECT_EQ(quits, 1);
    EXPECT_TRUE(gate.mayQuitNow());
}

} // namespace
} // namespace norvale
