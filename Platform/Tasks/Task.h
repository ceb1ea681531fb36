#pragma once

#include "Cancellation.h"
#include "MainQueue.h"
#include "Reply.h"
#include "Workers.h"

#include <chrono>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace mac {

/// What a coroutine returns. Its code runs on the main thread, from top to bottom, and gives the thread away at each
/// `co_await`.
///
///     Task<Report> ScanSession::scan() {
///         auto found = co_await onWorker([&] { return engine.scan(home); });   // blocking work, elsewhere
///         if (isCancelled()) co_return {};                                      // back on the main thread
///         …
///     }
///
/// Nothing runs before the task is awaited, which makes it part of the awaiting task, or handed to `start`, which makes
/// it a task of its own.
template <class T = void>
class [[nodiscard]] Task {
public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    explicit Task(Coroutine coroutine) : coroutine_(coroutine) {}
    Task(Task&& other) noexcept : coroutine_(std::exchange(other.coroutine_, {})) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(coroutine_, other.coroutine_);
        return *this;
    }
    ~Task() {
        if (coroutine_) coroutine_.destroy();
    }

    auto operator co_await() && {
        struct Awaiter {
            Coroutine coroutine;

            bool await_ready() const { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<> waiter) const {
                coroutine.promise().waiter = waiter;
                return coroutine;
            }
            T await_resume() const {
                auto& promise = coroutine.promise();
                if (promise.error) std::rethrow_exception(promise.error);
                if constexpr (!std::is_void_v<T>) return std::move(*promise.value);
            }
        };
        return Awaiter{coroutine_};
    }

private:
    Coroutine coroutine_;
};

namespace detail {

struct TaskPromiseBase {
    std::coroutine_handle<> waiter;
    std::exception_ptr error;

    struct ReturnToWaiter {
        bool await_ready() const noexcept { return false; }
        template <class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> ended) const noexcept {
            return ended.promise().waiter;
        }
        void await_resume() const noexcept {}
    };

    std::suspend_always initial_suspend() const noexcept { return {}; }
    ReturnToWaiter final_suspend() const noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }
};

template <class T>
struct TaskPromise : TaskPromiseBase {
    std::optional<T> value;
    template <class U = T>
    void return_value(U&& result) {
        value.emplace(std::forward<U>(result));
    }
};

template <>
struct TaskPromise<void> : TaskPromiseBase {
    void return_void() const {}
};

/// The outermost coroutine of a running task. An error that nobody caught ends the program.
struct Root {
    struct promise_type {
        Root get_return_object() const { return {}; }
        std::suspend_never initial_suspend() const noexcept { return {}; }
        std::suspend_never final_suspend() const noexcept { return {}; }
        void return_void() const {}
        [[noreturn]] void unhandled_exception() const { std::terminate(); }
    };
};

template <class F>
std::invoke_result_t<F&> callKept(F function) {
    if constexpr (std::is_void_v<decltype(std::declval<std::invoke_result_t<F&>>().operator co_await().await_resume())>)
        co_await function();
    else
        co_return co_await function();
}

} // namespace detail

template <class T>
struct Task<T>::promise_type : detail::TaskPromise<T> {
    Task get_return_object() { return Task(Coroutine::from_promise(*this)); }
};

/// A task that was started. Copies speak of the same task; it goes on when the last one is gone.
template <class T = void>
class TaskHandle {
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    struct State {
        std::shared_ptr<RunningTask> task = std::make_shared<RunningTask>();
        std::optional<Value> result;
        std::vector<Reply<void>> waiters;
    };

public:
    /// A handle of no task: it counts as finished and can't be awaited.
    TaskHandle() = default;

    /// Asks the task to end early; it ends in its own way. From any thread.
    void cancel() const {
        if (state_) state_->task->cancel();
    }
    bool isCancelled() const { return state_ && state_->task->isCancelled(); }
    bool isFinished() const { return !state_ || state_->result.has_value(); }
    bool operator==(const TaskHandle&) const = default;

    /// Waits for the end. Cancelling the waiting task doesn't cancel this one, nor does it end the wait.
    Task<T> value() const {
        auto state = state_;
        if (!state->result) {
            Reply<void> end;
            state->waiters.push_back(end);
            co_await end;
        }
        if constexpr (!std::is_void_v<T>) co_return *state->result;
    }
    auto operator co_await() const {
        struct Awaiter {
            Task<T> wait;
            decltype(std::move(wait).operator co_await()) inner = std::move(wait).operator co_await();
            bool await_ready() const { return false; }
            auto await_suspend(std::coroutine_handle<> waiter) { return inner.await_suspend(waiter); }
            T await_resume() { return inner.await_resume(); }
        };
        return Awaiter{value()};
    }

private:
    template <class U>
    friend TaskHandle<U> start(Task<U> task);

    static detail::Root run(Task<T> task, std::shared_ptr<State> state) {
        if constexpr (std::is_void_v<T>) {
            co_await std::move(task);
            state->result.emplace();
        } else {
            state->result.emplace(co_await std::move(task));
        }
        for (auto& waiter : std::exchange(state->waiters, {}))
            waiter.give();
    }

    std::shared_ptr<State> state_;
};

/// Starts an independent task, from any thread. It begins on a later turn of the main queue, so the caller has stored
/// the handle by then.
template <class T>
TaskHandle<T> start(Task<T> task) {
    TaskHandle<T> handle;
    handle.state_ = std::make_shared<typename TaskHandle<T>::State>();
    MainQueue::post([state = handle.state_, task = std::move(task)]() mutable {
        RunningTask::Scope scope(state->task);
        TaskHandle<T>::run(std::move(task), std::move(state));
    });
    return handle;
}

/// The same for a function that returns a task, such as a lambda: it lives, with what it captured, until the task ends.
template <class F>
    requires std::is_invocable_v<F&>
auto start(F function) {
    return start(detail::callKept(std::move(function)));
}

/// Runs blocking work on a worker, as part of the current task, and comes back to the main thread with its result.
template <class F>
Task<std::invoke_result_t<F&>> onWorker(F work) {
    using T = std::invoke_result_t<F&>;
    Reply<void> end;
    std::exception_ptr error;
    std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> result;
    runOnWorker([&, end] {
        try {
            if constexpr (std::is_void_v<T>)
                work();
            else
                result.emplace(work());
        } catch (...) {
            error = std::current_exception();
        }
        end.give();
    });
    co_await end;
    if (error) std::rethrow_exception(error);
    if constexpr (!std::is_void_v<T>) co_return std::move(*result);
}

/// Ends early, without an error, when the task is cancelled.
Task<void> sleepFor(std::chrono::nanoseconds duration);

/// Runs a task to its end on the main queue, however long it takes: for `main` functions and tests.
template <class T>
T runToEnd(Task<T> task) {
    auto handle = start(std::move(task));
    MainQueue::runUntil([&] { return handle.isFinished(); }, std::chrono::years(1));
    if constexpr (!std::is_void_v<T>) {
        std::optional<T> result;
        start([&]() -> Task<void> { result.emplace(co_await handle); });
        MainQueue::runUntil([&] { return result.has_value(); });
        return std::move(*result);
    }
}

} // namespace mac
