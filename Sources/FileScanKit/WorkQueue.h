#pragma once

#include <Tasks/Workers.h>
#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

namespace norvale {

/// Items that a fixed number of workers take one by one, last in, first out. Working on an item can give new ones: the
/// queue is finished when nothing is pending and nobody is at work, or when it is cancelled.
template <class Item>
class WorkQueue {
public:
    /// There is always at least one worker.
    explicit WorkQueue(int workerCount) : workerCount_(std::max(1, workerCount)) {}

    int workerCount() const { return workerCount_; }

    void push(std::vector<Item> items) {
        if (items.empty()) return;
        {
            std::lock_guard lock(mutex_);
            std::ranges::move(items, std::back_inserter(pending_));
        }
        items.size() == 1 ? changed_.notify_one() : changed_.notify_all();
    }

    /// Waits for an item; nothing when the queue is finished. Each item is answered by one `finishItem`, after the
    /// items that came out of it were pushed.
    std::optional<Item> next() {
        std::unique_lock lock(mutex_);
        changed_.wait(lock, [&] { return finished_ || !pending_.empty(); });
        if (finished_) return {};
        std::optional<Item> item(std::move(pending_.back()));
        pending_.pop_back();
        ++active_;
        return item;
    }

    void finishItem() {
        {
            std::lock_guard lock(mutex_);
            --active_;
            if (active_ > 0 || !pending_.empty() || finished_) return;
            finished_ = true;
        }
        changed_.notify_all();
    }

    /// From any thread, any number of times. What is still pending stays undone.
    void cancel() {
        cancelled_.store(true, std::memory_order_relaxed);
        {
            std::lock_guard lock(mutex_);
            finished_ = true;
        }
        changed_.notify_all();
    }

    bool isCancelled() const { return cancelled_.load(std::memory_order_relaxed); }

    /// Runs `work` once for each worker, all at the same time, and returns their results in the order in which they
    /// ended.
    template <class Work>
    auto runWorkers(Work work) {
        std::vector<std::invoke_result_t<Work&>> results;
        std::mutex resultsMutex;
        mac::parallel(workerCount_, [&](int) {
            auto result = work();
            std::lock_guard lock(resultsMutex);
            results.push_back(std::move(result));
        });
        return results;
    }

private:
    const int workerCount_;
    std::atomic<bool> cancelled_ = false;
    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<Item> pending_;
    int active_ = 0;
    bool finished_ = false;
};

} // namespace norvale
