#pragma once

#include "Cancellation.h"
#include "MainQueue.h"

#include <coroutine>
#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>

namespace mac {

/// A value that arrives once, from any thread, and that one coroutine awaits. Copies speak of the same value.
///
///     Reply<int> reply;
///     connection.send(request, [reply](int answer) { reply.give(answer); });
///     int answer = co_await reply;
template <class T>
class Reply {
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    struct State {
        std::mutex mutex;
        std::optional<Value> value;
        bool isGiven = false;
        std::coroutine_handle<> waiter;
        std::shared_ptr<RunningTask> task;
    };

public:
    /// The first value counts, later ones are ignored: answers whether this was the first.
    bool give(Value value = {}) const {
        std::unique_lock lock(state_->mutex);
        if (std::exchange(state_->isGiven, true)) return false;
        state_->value = std::move(value);
        if (!state_->waiter) return true;
        auto waiter = state_->waiter;
        auto task = std::move(state_->task);
        lock.unlock();
        resumeOnMain(waiter, std::move(task));
        return true;
    }

    auto operator co_await() const {
        struct Awaiter {
            std::shared_ptr<State> state;

            bool await_ready() const {
                std::lock_guard lock(state->mutex);
                return state->isGiven;
            }
            bool await_suspend(std::coroutine_handle<> waiter) const {
                std::lock_guard lock(state->mutex);
                if (state->isGiven) return false;
                state->waiter = waiter;
                if (auto* task = RunningTask::current()) state->task = task->shared_from_this();
                return true;
            }
            T await_resume() const {
                if constexpr (!std::is_void_v<T>) return std::move(*state->value);
            }
        };
        return Awaiter{state_};
    }

private:
    static void resumeOnMain(std::coroutine_handle<> waiter, std::shared_ptr<RunningTask> task) {
        MainQueue::post([waiter, task = std::move(task)]() mutable {
            RunningTask::Scope scope(std::move(task));
            waiter.resume();
        });
    }

    std::shared_ptr<State> state_ = std::make_shared<State>();
};

} // namespace mac
