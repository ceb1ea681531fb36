/*
 * Keeps the main thread's work in two lists that any thread may add to, and runs it turn by turn.
 * Whoever adds work calls `tell`, which wakes `run` and `runUntil` through the condition variable
 * and a window loop through `wake`. `turn` takes the work out and runs it with the mutex released,
 * so that it can post more or run a nested loop. Delayed work waits on a thread of its own and is
 * then posted like the rest.
 */
#include "MainQueue.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace mac {
namespace {

using Clock = std::chrono::steady_clock;

const std::thread::id mainThread = std::this_thread::get_id();

struct Queue {
    std::mutex mutex;
    std::condition_variable hasWork;
    std::deque<MainQueue::Work> work;
    std::vector<MainQueue::Work> beforeNext;
    std::function<void()> wake;
    bool isWoken = false;
    bool isStopped = false;

    bool isEmpty() const { return work.empty() && beforeNext.empty(); }
};

// Never destroyed: workers may still post while the program ends.
Queue& queue() {
    static auto* queue = new Queue;
    return *queue;
}

// Needs the lock held and may return with it released, so it comes last in its callers. `isWoken`
// stays set until the next turn: ten posts in between call `wake` once. The copy is called
// unlocked, since `wake` may post or be replaced meanwhile.
void tell(Queue& q, std::unique_lock<std::mutex>& lock) {
    q.hasWork.notify_all();
    if (q.isWoken || !q.wake) return;
    q.isWoken = true;
    auto wake = q.wake;
    lock.unlock();
    wake();
}

/// One thread that posts work to the main queue when its time has come.
class Timers {
public:
    static Timers& shared() {
        static auto* timers = new Timers;
        return *timers;
    }

    void add(Clock::time_point due, MainQueue::Work work) {
        std::lock_guard lock(mutex_);
        pending_.emplace(due, std::move(work));
        changed_.notify_one();
    }

private:
    Timers() {
        std::thread([this] { serve(); }).detach();
    }

    void serve() {
        std::unique_lock lock(mutex_);
        for (;;) {
            if (pending_.empty()) {
                changed_.wait(lock);
            } else if (auto first = pending_.begin(); first->first > Clock::now()) {
                auto due = first->first;
                // An entry that is due earlier ends this wait through `changed_`, and the loop
                // looks at the first one again.
                changed_.wait_until(lock, due);
            } else {
                auto work = std::move(first->second);
                pending_.erase(first);
                MainQueue::post(std::move(work));
            }
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::multimap<Clock::time_point, MainQueue::Work> pending_;
};

} // namespace

void MainQueue::post(Work work) {
    auto& q = queue();
    std::unique_lock lock(q.mutex);
    q.work.push_back(std::move(work));
    tell(q, lock);
}

void MainQueue::postAfter(std::chrono::nanoseconds delay, Work work) {
    // Without the cap, a delay such as the largest number of nanoseconds would overflow when added
    // to the present time.
    Timers::shared().add(Clock::now() + std::min<std::chrono::nanoseconds>(delay, std::chrono::hours(24 * 365)),
                         std::move(work));
}

void MainQueue::beforeNext(Work work) {
    auto& q = queue();
    std::unique_lock lock(q.mutex);
    q.beforeNext.push_back(std::move(work));
    tell(q, lock);
}

bool MainQueue::isMainThread() { return std::this_thread::get_id() == mainThread; }

static void runWhatComesFirst(Queue& q, std::unique_lock<std::mutex>& lock) {
    // It may bring more of its kind; what never comes to rest doesn't keep the others waiting.
    constexpr int mostRounds = 10;
    // What a round adds runs in the next round. After ten rounds the rest stays in the list, and
    // the end of `turn` asks for another turn.
    for (int round = 0; round < mostRounds && !q.beforeNext.empty(); ++round) {
        auto first = std::exchange(q.beforeNext, {});
        lock.unlock();
        for (auto& work : first)
            work();
        // Destroying the work may run code that posts, which would wait forever for a mutex held
        // here.
        first.clear();
        lock.lock();
    }
}

void MainQueue::turn() {
    auto& q = queue();
    std::unique_lock lock(q.mutex);
    // Cleared before any work runs, so that a post from inside a nested loop calls `wake` again.
    q.isWoken = false;
    runWhatComesFirst(q, lock);
    // Taken one by one: a nested loop, such as an open panel's, goes on with the rest.
    for (auto left = q.work.size(); left > 0 && !q.work.empty(); --left) {
        auto next = std::move(q.work.front());
        q.work.pop_front();
        lock.unlock();
        next();
        next = nullptr;
        lock.lock();
        runWhatComesFirst(q, lock);
    }
    if (!q.isEmpty()) tell(q, lock);
}

void MainQueue::run() {
    auto& q = queue();
    for (;;) {
        {
            std::unique_lock lock(q.mutex);
            q.hasWork.wait(lock, [&] { return q.isStopped || !q.isEmpty(); });
            // Resetting the flag makes one `stop` end one `run`: an outer one goes on. A `stop`
            // that comes before `run` ends it at once.
            if (std::exchange(q.isStopped, false)) return;
        }
        turn();
    }
}

void MainQueue::stop() {
    auto& q = queue();
    std::lock_guard lock(q.mutex);
    q.isStopped = true;
    q.hasWork.notify_all();
}

// `isDone` is asked between turns only, so whatever makes it true should also post something, or
// it is noticed when the limit ends the wait. Long work can exceed the limit.
bool MainQueue::runUntil(const std::function<bool()>& isDone, std::chrono::nanoseconds limit) {
    auto& q = queue();
    const auto end = Clock::now() + limit;
    while (!isDone()) {
        if (Clock::now() >= end) return false;
        {
            std::unique_lock lock(q.mutex);
            q.hasWork.wait_until(lock, end, [&] { return !q.isEmpty(); });
        }
        turn();
    }
    return true;
}

void MainQueue::wakeWith(std::function<void()> wake) {
    auto& q = queue();
    std::unique_lock lock(q.mutex);
    q.wake = std::move(wake);
    // Work posted before there was a `wake`, or told to the former one, is told to the new one.
    q.isWoken = false;
    if (!q.isEmpty()) tell(q, lock);
}

} // namespace mac
