/*
 * Lets code find the task its thread is working on and have handlers called when that task is
 * cancelled. A Scope makes a task current for its thread and puts the previous one back at its
 * end, so scopes must end in reverse order. A CancelHandler registers with the current task, if
 * there is one, and withdraws when destroyed.
 */
#include "Cancellation.h"

#include <utility>

namespace mac {

static thread_local RunningTask* currentTask = nullptr;

RunningTask* RunningTask::current() { return currentTask; }

bool isCancelled() { return currentTask && currentTask->isCancelled(); }

RunningTask::Scope::Scope(std::shared_ptr<RunningTask> task) :
    task_(std::move(task)), previous_(std::exchange(currentTask, task_.get())) {}

RunningTask::Scope::~Scope() { currentTask = previous_; }

void RunningTask::cancel() {
    std::unique_lock lock(mutex_);
    // Only the first call runs the handlers; later ones return at once, perhaps before those have
    // ended.
    if (isCancelled_.exchange(true, std::memory_order_acq_rel)) return;
    cancellingThread_ = std::this_thread::get_id();
    while (!handlers_.empty()) {
        auto first = handlers_.extract(handlers_.begin());
        runningHandler_ = first.key();
        // Handlers run without the lock, as they may add or remove others themselves.
        lock.unlock();
        first.mapped()();
        // What the handler holds is released before its end is announced, so nothing of it is left
        // when remove returns.
        first.mapped() = nullptr;
        lock.lock();
        runningHandler_ = 0;
        handlerEnded_.notify_all();
    }
}

std::uint64_t RunningTask::add(std::function<void()> handler) {
    std::unique_lock lock(mutex_);
    if (isCancelled()) {
        lock.unlock();
        handler();
        return 0;
    }
    handlers_.emplace(++lastID_, std::move(handler));
    return lastID_;
}

void RunningTask::remove(std::uint64_t id) {
    if (id == 0) return;
    std::unique_lock lock(mutex_);
    // The cancelling thread must not wait here: a handler that removes itself would wait for its
    // own end.
    if (handlers_.erase(id) > 0 || cancellingThread_ == std::this_thread::get_id()) return;
    handlerEnded_.wait(lock, [&] { return runningHandler_ != id; });
}

CancelHandler::CancelHandler(std::function<void()> handler) {
    if (auto* task = RunningTask::current()) {
        task_ = task->shared_from_this();
        id_ = task_->add(std::move(handler));
    }
}

CancelHandler::~CancelHandler() {
    if (task_) task_->remove(id_);
}

} // namespace mac
