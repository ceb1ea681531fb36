/*
 * Checks the tasks, workers, queues and observed values that the rest of the program builds on.
 * Tasks run on the main thread and hand work to others with onWorker; here the main queue moves
 * only when a test runs it, so a test can act between the start of a task and its first step.
 * Flags often begin with the opposite of what is expected, so that a step that never ran fails the
 * test as well.
 */
#include <Tasks/Derived.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <string>
#include <thread>
#include <vector>

using namespace mac;
using namespace std::chrono_literals;

namespace {

Task<int> half(int number) {
    co_return co_await onWorker([=] { return number / 2; });
}

TEST(Task, BeginsOnALaterTurnAndRunsOnTheMainThread) {
    bool ran = false, onMain = false, workerOnMain = true;
    auto handle = start([&]() -> Task<> {
        ran = true;
        co_await onWorker([&] { workerOnMain = MainQueue::isMainThread(); });
        onMain = MainQueue::isMainThread();
    });
    // The task waits for a turn of the main queue, which comes only with the next line.
    EXPECT_FALSE(ran);
    MainQueue::runUntil([&] { return handle.isFinished(); });
    EXPECT_TRUE(ran && onMain);
    EXPECT_FALSE(workerOnMain);
}

TEST(Task, ReturnsValuesAndPassesErrorsToWhoeverAwaits) {
    EXPECT_EQ(runToEnd(half(84)), 42);
    auto caught = runToEnd([]() -> Task<std::string> {
        try {
            // The error is thrown on a worker and caught where the worker is awaited.
            co_await onWorker([] { throw std::runtime_error("broken"); });
        } catch (const std::runtime_error& error) {
            co_return error.what();
        }
        co_return "nothing";
    }());
    EXPECT_EQ(caught, "broken");
}

// Asks only after the word was given, so a test decides at which moment the cancellation is looked
// at.
Task<bool> isCancelledAfter(Reply<void> word) {
    co_await word;
    co_return isCancelled();
}

TEST(Task, CancellingReachesAwaitedFunctionsAndWorkersButNotOtherTasks) {
    Reply<void> forAwaited, forInner, forOther;
    auto other = start(isCancelledAfter(forOther));
    bool awaited = false, worker = false, inner = true, waitedFor = true;
    auto handle = start([&]() -> Task<> {
        // Started within the task that gets cancelled, yet a task of its own: it must not take
        // over the cancellation, and neither must the other one when it is awaited.
        auto independent = start(isCancelledAfter(forInner));
        awaited = co_await isCancelledAfter(forAwaited);
        worker = co_await onWorker([] { return isCancelled(); });
        forInner.give();
        forOther.give();
        inner = co_await independent;
        waitedFor = co_await other;
    });
    // Cancelled before its first turn, the task still runs its body; it only finds itself
    // cancelled. The remaining words are given from inside it, after the awaited function and the
    // worker have answered.
    handle.cancel();
    forAwaited.give();
    MainQueue::runUntil([&] { return handle.isFinished(); });
    EXPECT_TRUE(awaited && worker);
    EXPECT_FALSE(inner || waitedFor);
    // The test itself runs outside of the cancelled task.
    EXPECT_FALSE(isCancelled());
}

TEST(Task, SleepEndsAtOnceWhenCancelled) {
    auto begin = std::chrono::steady_clock::now();
    // One task is cancelled before it begins to sleep, the other 5 ms later, when it sleeps. A
    // minute is a wide limit for slow machines and still far below the hour.
    auto before = start([]() -> Task<> { co_await sleepFor(1h); });
    before.cancel();
    auto during = start([]() -> Task<> { co_await sleepFor(1h); });
    MainQueue::postAfter(5ms, [&] { during.cancel(); });
    MainQueue::runUntil([&] { return before.isFinished() && during.isFinished(); });
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 1min);
}

TEST(CancelHandler, RunsOnceAndNeverAfterItsEnd) {
    // The end of the handler and the cancellation race on two threads, so many rounds are needed
    // to meet different orders.
    for (int round = 0; round < 200; ++round) {
        std::atomic<int> calls = 0;
        std::atomic<bool> ended = false, calledAfterEnd = false, hasBegun = false;
        auto handle = start([&]() -> Task<> {
            co_await onWorker([&] {
                // The handler ends with the worker's function, before the flag below is set. A
                // call that sees the flag has therefore come too late.
                CancelHandler handler([&] {
                    ++calls;
                    if (ended) calledAfterEnd = true;
                });
                hasBegun = true;
                // Giving way in the odd rounds moves the end of the handler against the
                // cancellation.
                if (round % 2) std::this_thread::yield();
            });
            ended = true;
        });
        // Waits until the handler exists, so that the cancellation meets it or comes after its
        // end. Both are right, which is why zero calls pass too.
        std::thread canceller([&] {
            while (!hasBegun)
                std::this_thread::yield();
            handle.cancel();
        });
        MainQueue::runUntil([&] { return handle.isFinished(); });
        // The thread uses variables of this round and has to end before they do.
        canceller.join();
        EXPECT_LE(calls, 1);
        EXPECT_FALSE(calledAfterEnd);
    }
}

TEST(CancelHandler, RunsAtOnceWhenTheTaskIsAlreadyCancelled) {
    bool called = false;
    auto handle = start([&]() -> Task<> {
        CancelHandler handler([&] { called = true; });
        // The call happens within the constructor, not on a later turn.
        EXPECT_TRUE(called);
        co_return;
    });
    handle.cancel();
    MainQueue::runUntil([&] { return handle.isFinished(); });
    EXPECT_TRUE(called);
}

TEST(Workers, ParallelWorkSeesTheCancellationAndAllOfItEnds) {
    std::atomic<int> stopped = 0;
    auto handle = start([&]() -> Task<> {
        co_await onWorker([&] {
            // Each of the six works until it sees the cancellation, which has to pass from the
            // task through the worker to them. The count is complete only if the task doesn't
            // finish before all six have.
            parallel(6, [&](int) {
                while (!isCancelled())
                    std::this_thread::yield();
                ++stopped;
            });
        });
    });
    MainQueue::postAfter(1ms, [&] { handle.cancel(); });
    MainQueue::runUntil([&] { return handle.isFinished(); });
    EXPECT_EQ(stopped, 6);
}

TEST(SerialQueue, KeepsTheOrder) {
    SerialQueue queue;
    std::string order;
    for (char letter = 'a'; letter <= 'z'; ++letter)
        queue.post([&, letter] { order += letter; });
    // After the wait nothing posted is left to run, so the text can be read without a lock.
    queue.wait();
    EXPECT_EQ(order, "abcdefghijklmnopqrstuvwxyz");
}

TEST(MainQueue, AWaitEndsEvenIfNothingHappens) {
    // The condition is never met, so the answer is false once the time is over.
    EXPECT_FALSE(MainQueue::runUntil([] { return false; }, 10ms));
}

TEST(Observed, TellsOfRealChangesBeforeTheNextTaskRuns) {
    Observed<int> number = 1;
    Observed<std::string> name;
    std::string log;
    auto subscription = Observation::subscribe([&] { log += "told "; });
    // Setting the same value again is no change.
    number = 1;
    MainQueue::turn();
    EXPECT_EQ(log, "");

    // As a click does: it changes something and starts a task, which changes more.
    number = 2;
    name = "x";
    start([&]() -> Task<> {
        log += "task ";
        number = 3;
        co_return;
    });
    MainQueue::post([&] { log += "next "; });
    MainQueue::turn();
    // Two changes before the turn are told once, ahead of the task that was already waiting. The
    // change within the task is told before the next entry in the queue.
    EXPECT_EQ(log, "told task told next ");
    // Without its subscription the function hears nothing more.
    subscription.reset();
    number = 4;
    MainQueue::turn();
    EXPECT_EQ(log, "told task told next ");
}

TEST(Observed, TellsOfProgressAtMostOnceAFrame) {
    Observed<int> done = 0;
    int told = 0, seen = 0;
    auto subscription = Observation::subscribe([&] {
        ++told;
        seen = done;
    });
    constexpr int files = 5000;
    auto begin = std::chrono::steady_clock::now();
    // Posts 5000 changes, far more than there are frames.
    for (int i = 1; i <= files; ++i)
        MainQueue::post([&, i] { done.setSoon(i); });
    // Ends only when the last value was told, so leaving out steps must not lose the final one.
    MainQueue::runUntil([&] { return seen == files; });
    // One call for each full 16 ms that passed, and one for the first: after 40 ms, 2 + 1 = 3 at
    // most.
    EXPECT_LE(told, (std::chrono::steady_clock::now() - begin) / 16ms + 1);
}

// A derived value keeps its result and notes what its function read, and works again only when one
// of those values has changed. The counter shows how often that happens.
TEST(Derived, WorksOnlyAfterAChangeOfWhatItReads) {
    struct Session {
        Observed<std::vector<int>> numbers = std::vector{3, 1, 2};
        Observed<int> least = 0, other = 0;
        Observed<bool> isFiltering = false;
        int works = 0;
        // The functions hold the address of the session, so it must not be copied or moved.
        Derived<std::vector<int>> shown{[this] {
            ++works;
            auto all = *numbers;
            // While the filter is off, least is not read and so doesn't count as something this
            // value depends on.
            if (isFiltering) std::erase_if(all, [&](int number) { return number < least; });
            std::ranges::sort(all);
            return all;
        }};
        Derived<std::size_t> count{[this] { return shown->size(); }};
    } session;
    EXPECT_EQ(*session.shown, (std::vector{1, 2, 3}));
    session.other = 1;
    session.least = 2;
    // Neither change matters yet: other is not used, and least was not read. The count takes the
    // list that is already there.
    EXPECT_EQ(session.count, 3u);
    EXPECT_EQ(session.works, 1);

    // Each of the next three changes costs one more run: the filter leaves 2 and 3, a least of 3
    // leaves one number, and the added 9 makes two. With the first that is 4, as reading the list
    // again is free.
    session.isFiltering = true;
    EXPECT_EQ(session.count, 2u);
    session.least = 3;
    EXPECT_EQ(session.count, 1u);
    session.numbers.edit([](auto& numbers) { numbers.push_back(9); });
    EXPECT_EQ(session.count, 2u);
    EXPECT_EQ(*session.shown, (std::vector{3, 9}));
    EXPECT_EQ(session.works, 4);
}

} // namespace
