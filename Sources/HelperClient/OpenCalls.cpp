/*
 * Keeps track of waiting calls and lets them give up once a limit is set. The returned value owns
 * the callback, while the list and the timers hold weak references, so a call ends its entry by
 * dropping that value.
 */
#include "OpenCalls.h"

#include <Tasks/MainQueue.h>

namespace norvale {

OpenCalls& OpenCalls::shared() {
    static OpenCalls calls;
    return calls;
}

std::shared_ptr<void> OpenCalls::add(std::function<void()> giveUp) {
    auto call = std::make_shared<GiveUp>(std::move(giveUp));
    calls_.remove_if([](const auto& known) { return known.expired(); });
    calls_.push_back(call);
    limitWait(call);
    return call;
}

void OpenCalls::limitWaits(std::chrono::nanoseconds limit) {
    // The first limit stands; a later one is ignored. With 5 s, a call already waiting gives up 5
    // s from now, and one added 2 s later gives up after 7 s.
    if (limit_) return;
    limit_ = limit;
    for (const auto& call : calls_)
        limitWait(call);
}

void OpenCalls::limitWait(const std::weak_ptr<GiveUp>& call) const {
    if (!limit_) return;
    mac::MainQueue::postAfter(*limit_, [call] {
        if (auto open = call.lock()) (*open)();
    });
}

} // namespace norvale
