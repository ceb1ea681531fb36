#pragma once

#include <chrono>
#include <functional>

namespace mac {

/// The work of the main thread, in the order in which it was posted.
///
/// A turn runs what was posted before it began. Programs without windows call `run`; with windows, the window system's
/// loop calls `turn` whenever it is woken.
class MainQueue {
public:
    using Work = std::move_only_function<void()>;

    /// From any thread. Never runs the work inside the call.
    static void post(Work work);
    static void postAfter(std::chrono::nanoseconds delay, Work work);

    /// Runs the work when what runs now has ended, before anything that was posted: so views see each change first.
    static void beforeNext(Work work);

    static bool isMainThread();

    /// Runs turns until `stop` is called. Can be nested.
    static void run();
    static void stop();
    /// Runs turns until `isDone` answers true, asking after each. Answers false if that takes longer than `limit`.
    static bool runUntil(const std::function<bool()>& isDone, std::chrono::nanoseconds limit = std::chrono::minutes(1));

    static void turn();
    /// `wake` is called, on any thread, when there is work and nobody was told yet.
    static void wakeWith(std::function<void()> wake);

    MainQueue() = delete;
};

} // namespace mac
