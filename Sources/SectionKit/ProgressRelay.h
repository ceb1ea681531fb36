#pragma once

#include <Tasks/Cancellation.h>
#include <Tasks/MainQueue.h>

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>

namespace norvale {

/// Brings a worker's progress to the main thread. However often the worker reports, only the latest value travels.
/// Nothing arrives once the task was cancelled or the relay is gone. Made and destroyed on the main thread.
///
///     const ProgressRelay<int> relay([this](int done) { stage_.setSoon(Stage::running(done)); });
///     co_await mac::onWorker([&] { return removeAll(files, [&](int done) { relay.report(done); }); });
template <class Progress>
class ProgressRelay {
public:
    explicit ProgressRelay(std::function<void(const Progress&)> receive) : state_(std::make_shared<State>()) {
        state_->receive = std::move(receive);
    }
    ~ProgressRelay() { state_->receive = {}; }
    ProgressRelay(const ProgressRelay&) = delete;
    ProgressRelay& operator=(const ProgressRelay&) = delete;

    /// From any thread.
    void report(Progress progress) const {
        if (mac::isCancelled()) return;
        std::lock_guard lock(state_->mutex);
        if (std::exchange(state_->latest, std::move(progress))) return;
        auto* task = mac::RunningTask::current();
        mac::MainQueue::post([state = state_, task = task ? task->shared_from_this() : nullptr] {
            std::unique_lock held(state->mutex);
            const auto latest = std::exchange(state->latest, std::nullopt);
            held.unlock();
            if (state->receive && !(task && task->isCancelled())) state->receive(*latest);
        });
    }

private:
    struct State {
        std::function<void(const Progress&)> receive;
        std::mutex mutex;
        std::optional<Progress> latest; ///< on its way
    };
    std::shared_ptr<State> state_;
};

} // namespace norvale
