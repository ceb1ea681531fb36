#pragma once

#include <Tasks/MainQueue.h>

#include <atomic>
#include <functional>
#include <memory>

namespace norvale {

/// Brings a worker's progress, from 0 to 1, to the main thread. However often the worker reports, only steps that can
/// be seen travel, and nothing arrives once the relay is gone. Made and destroyed on the main thread.
class ProgressRelay {
public:
    explicit ProgressRelay(std::function<void(double)> receive) : state_(std::make_shared<State>()) {
        state_->receive = std::move(receive);
    }
    ~ProgressRelay() { state_->receive = {}; }
    ProgressRelay(const ProgressRelay&) = delete;
    ProgressRelay& operator=(const ProgressRelay&) = delete;

    /// From any thread.
    void report(double progress) const {
        constexpr double visibleStep = 0.001;
        if (progress < 1 && progress - state_->latest < visibleStep) return;
        state_->latest = progress;
        if (state_->isUnderWay.exchange(true)) return;
        mac::MainQueue::post([state = state_] {
            state->isUnderWay = false;
            if (state->receive) state->receive(state->latest);
        });
    }

private:
    struct State {
        std::function<void(double)> receive;
        std::atomic<double> latest = 0;
        std::atomic<bool> isUnderWay = false;
    };
    std::shared_ptr<State> state_;
};

} // namespace norvale
