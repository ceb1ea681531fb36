/*
 * Runs one task twice, first uncancelled and then cancelled, and expects just the first run's
 * report, 0, to arrive.
 */
#include <SectionKit/ProgressRelay.h>

#include <Tasks/Task.h>
#include <gmock/gmock.h>

namespace norvale {
namespace {

TEST(ProgressRelayTest, WhatWasOnItsWayIsDroppedByACancel) {
    std::vector<int> arrived;
    for (const bool isCancelled : {false, true}) {
        mac::TaskHandle<> task;
        task = mac::start([&]() -> mac::Task<> {
            const ProgressRelay<int> relay([&](int now) { arrived.push_back(now); });
            relay.report(isCancelled);
            if (isCancelled) task.cancel();
            const mac::Reply<void> next; // what was reported comes first
            // Awaiting this later post keeps the relay alive until the report's turn has come.
            mac::MainQueue::post([next] { next.give(); });
            co_await next;
        });
        mac::MainQueue::runUntil([&] { return task.isFinished(); });
    }
    EXPECT_THAT(arrived, testing::ElementsAre(0));
}

} // namespace
} // namespace norvale
