/*
 * Checks how workers share a queue that they also fill, and how ProgressGate limits reports by
 * time. The queue ends by itself once nothing is pending or in work, or early through cancel().
 */
#include <FileScanKit/ProgressGate.h>
#include <FileScanKit/WorkQueue.h>
#include <atomic>
#include <gtest/gtest.h>
#include <numeric>
#include <thread>

namespace norvale {
namespace {

// An item above 0 brings three items of one less, an item of 0 none. They are pushed before
// finishItem(), or the queue could look done while more is to come.
int drain(WorkQueue<int>& queue) {
    int count = 0;
    while (auto depth = queue.next()) {
        ++count;
        queue.push(std::vector<int>(*depth > 0 ? 3 : 0, *depth - 1));
        queue.finishItem();
    }
    return count;
}

TEST(WorkQueue, EndsWhenAllThatCameOutOfItIsDone) {
    for (int workers : {-1, 1, 4}) {
        WorkQueue<int> queue(workers);
        EXPECT_EQ(queue.workerCount(), std::max(1, workers));
        queue.push({});
        queue.push({7});
        auto counts = queue.runWorkers([&] { return drain(queue); });
        EXPECT_EQ(counts.size(), static_cast<std::size_t>(queue.workerCount()));
        // 1 + 3 + 9 and so on up to 3^7 = 2187 makes 3280, however the workers divide it.
        EXPECT_EQ(std::accumulate(counts.begin(), counts.end(), 0), (3 * 3 * 3 * 3 * 3 * 3 * 3 * 3 - 1) / 2);
        EXPECT_FALSE(queue.isCancelled());
    }
}

TEST(WorkQueue, CancellingWakesTheWaitingAndDropsThePending) {
    WorkQueue<int> queue(3);
    queue.push({0});
    ASSERT_TRUE(queue.next()); // never finished, so that the workers have to wait
    std::thread canceller([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        queue.cancel();
        queue.cancel();
    });
    EXPECT_EQ(queue.runWorkers([&] { return drain(queue); }), std::vector<int>(3, 0));
    queue.push({1, 2});
    EXPECT_FALSE(queue.next());
    canceller.join();
}

TEST(ProgressGate, LetsOneReportThroughAnInterval) {
    ProgressGate never(std::chrono::hours(1));
    EXPECT_FALSE(never.pass());

    const auto start = mac::ContinuousClock::now();
    const auto time = [&] { return mac::ContinuousClock::now() - start; };
    ProgressGate gate(std::chrono::milliseconds(20));
    int passed = 0;
    // The minute keeps a broken gate from looping forever.
    while (passed < 5 && time() < std::chrono::minutes(1))
        passed += gate.pass();
    EXPECT_EQ(passed, 5);
    // Even the first pass waits for its interval: 5 * 20 = 100 milliseconds.
    EXPECT_GE(time(), std::chrono::milliseconds(100));
}

} // namespace
} // namespace norvale
