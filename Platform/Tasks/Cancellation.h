#pragma once

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

namespace mac {

/// Whether the task that runs the calling code was cancelled, on the main thread and on its workers alike.
/// Always false outside of a task.
bool isCancelled();

/// Calls `handler` once when the current task is cancelled, on the thread that cancels it; at once when it already is.
/// Once the destructor returns, the handler neither runs nor will run.
class CancelHandler {
public:
    explicit CancelHandler(std::function<void()> handler);
    ~CancelHandler();
    CancelHandler(const CancelHandler&) = delete;
    CancelHandler& operator=(const CancelHandler&) = delete;

private:
    std::shared_ptr<class RunningTask> task_;
    std::uint64_t id_ = 0;
};

/// What belongs to one running task: whether it was cancelled and who wants to know.
class RunningTask : public std::enable_shared_from_this<RunningTask> {
public:
    /// The task that runs the calling code, null outside of a task.
    static RunningTask* current();

    bool isCancelled() const { return isCancelled_.load(std::memory_order_acquire); }
    void cancel();

    std::uint64_t add(std::function<void()> handler);
    void remove(std::uint64_t id);

    /// Makes a task the current one of this thread for as long as the value lives.
    class Scope {
    public:
        explicit Scope(std::shared_ptr<RunningTask> task);
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        std::shared_ptr<RunningTask> task_;
        RunningTask* previous_;
    };

private:
    std::atomic<bool> isCancelled_ = false;
    std::mutex mutex_;
    std::condition_variable handlerEnded_;
    std::map<std::uint64_t, std::function<void()>> handlers_;
    std::uint64_t lastID_ = 0;
    std::uint64_t runningHandler_ = 0;
    std::thread::id cancellingThread_;
};

} // namespace mac
