/*
 * Runs blocking work on detached threads, which start when too few are idle and end after ten
 * seconds without work. `runOnWorker` makes the caller's task current on the worker, and
 * `parallel` builds on it. A serial queue occupies at most one pool thread, which drains its list
 * in order.
 */
#include "Workers.h"

#include "Cancellation.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <latch>
#include <mutex>
#include <thread>
#include <utility>

namespace mac {
namespace {

using Work = std::move_only_function<void()>;

class Pool {
public:
    // Never destroyed: its threads outlive the program's static values.
    static Pool& shared() {
        static auto* pool = new Pool;
        return *pool;
    }

    void run(Work work) {
        std::lock_guard lock(mutex_);
        queue_.push_back(std::move(work));
        // A notified thread counts as idle until it takes its work, which is still in the queue
        // too. With two idle threads, a third waiting piece makes 3 > 2 and starts a thread.
        if (queue_.size() > idle_) {
            std::thread([this] { serve(); }).detach();
        } else {
            hasWork_.notify_one();
        }
    }

private:
    void serve() {
        std::unique_lock lock(mutex_);
        for (;;) {
            ++idle_;
            bool isNeeded = hasWork_.wait_for(lock, std::chrono::seconds(10), [&] { return !queue_.empty(); });
            --idle_;
            if (!isNeeded) return;
            auto work = std::move(queue_.front());
            queue_.pop_front();
            lock.unlock();
            work();
            work = nullptr;
            lock.lock();
        }
    }

    std::mutex mutex_;
    std::condition_variable hasWork_;
    std::deque<Work> queue_;
    std::size_t idle_ = 0;
};

std::shared_ptr<RunningTask> currentTask() {
    auto* task = RunningTask::current();
    return task ? task->shared_from_this() : nullptr;
}

} // namespace

void runOnWorker(Work work) {
    Pool::shared().run([task = currentTask(), work = std::move(work)]() mutable {
        RunningTask::Scope scope(std::move(task));
        // Moved out so that what the work captured is destroyed while its task is still current.
        std::exchange(work, nullptr)();
    });
}

void parallel(int count, const std::function<void(int)>& work) {
    if (count <= 0) return;
    // With a count of 4, workers take 1 to 3 and the caller takes 0.
    std::latch others(count - 1);
    for (int i = 1; i < count; ++i) {
        runOnWorker([&, i] {
            work(i);
            others.count_down();
        });
    }
    work(0);
    others.wait();
}

struct SerialQueue::State {
    std::mutex mutex;
    std::condition_variable isIdle;
    std::deque<Work> queue;
    bool isRunning = false;

    void serve() {
        std::unique_lock lock(mutex);
        while (!queue.empty()) {
            auto work = std::move(queue.front());
            queue.pop_front();
            lock.unlock();
            work();
            work = nullptr;
            lock.lock();
        }
        // Cleared under the lock that found the queue empty: a later `post` sees false and starts
        // a new run, so no work is left behind.
        isRunning = false;
        isIdle.notify_all();
    }
};

SerialQueue::SerialQueue() : state_(std::make_shared<State>()) {}

void SerialQueue::post(Work work) {
    std::lock_guard lock(state_->mutex);
    state_->queue.push_back(std::move(work));
    if (std::exchange(state_->isRunning, true)) return;
    Pool::shared().run([state = state_] { state->serve(); });
}

// Returns once everything posted before has run. Called from the queue's own work, it would wait
// forever.
void SerialQueue::wait() {
    std::latch reached(1);
    post([&] { reached.count_down(); });
    reached.wait();
}

} // namespace mac
