#pragma once

#include <functional>
#include <memory>

namespace mac {

/// Runs blocking work on a worker thread, as part of the current task. There is always a free worker: some of this
/// work waits for another program.
void runOnWorker(std::move_only_function<void()> work);

/// Runs `work(0)` to `work(count - 1)` at the same time, as part of the current task, and returns when all have ended.
/// The calling thread takes part.
void parallel(int count, const std::function<void(int)>& work);

/// Runs work in the order in which it was posted, one piece at a time, on workers. It belongs to no task.
class SerialQueue {
public:
    SerialQueue();
    void post(std::move_only_function<void()> work);
    /// Returns when everything posted before the call has run.
    void wait();

private:
    struct State;
    std::shared_ptr<State> state_;
};

} // namespace mac
