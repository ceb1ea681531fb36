/*
 * Waits until the timer or a cancellation gives the shared reply, whichever is first.
 */
#include "Task.h"

namespace mac {

Task<void> sleepFor(std::chrono::nanoseconds duration) {
    Reply<void> end;
    CancelHandler wake([end] { end.give(); });
    MainQueue::postAfter(duration, [end] { end.give(); });
    co_await end;
}

} // namespace mac
