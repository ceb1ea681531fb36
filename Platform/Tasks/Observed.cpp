/*
 * Counts each change at once and tells the subscribers later from the main queue, once for all
 * changes noted until then.
 */
#include "Observed.h"

#include "MainQueue.h"

#include <algorithm>
#include <cassert>
#include <vector>

namespace mac {
namespace {

struct Subscriber {
    std::function<void()> changed;
};

std::vector<std::weak_ptr<Subscriber>>& subscribers() {
    static auto* all = new std::vector<std::weak_ptr<Subscriber>>;
    return *all;
}

constexpr auto frame = std::chrono::milliseconds(16);

bool isNoted = false, isWaiting = false;
std::uint64_t count = 0;

void tellSubscribers() {
    std::erase_if(subscribers(), [](auto& subscriber) { return subscriber.expired(); });
    // Walks a copy, because a subscriber may subscribe others while it is told, which can move the
    // vector's elements.
    for (auto& subscriber : std::vector(subscribers()))
        if (auto live = subscriber.lock()) live->changed();
}

} // namespace

std::shared_ptr<void> Observation::subscribe(std::function<void()> changed) {
    auto subscriber = std::make_shared<Subscriber>(std::move(changed));
    subscribers().push_back(subscriber);
    return subscriber;
}

void Observation::noteChange(bool canWait) {
    assert(MainQueue::isMainThread());
    ++count;
    // Fifty changes that can wait within 16 ms post one telling. The flag is cleared before
    // subscribers are told, so a change they make themselves is told of again.
    if (canWait && !std::exchange(isWaiting, true)) {
        MainQueue::postAfter(frame, [] {
            isWaiting = false;
            tellSubscribers();
        });
    } else if (!canWait && !std::exchange(isNoted, true)) {
        MainQueue::beforeNext([] {
            isNoted = false;
            tellSubscribers();
        });
    }
}

std::uint64_t Observation::changeCount() { return count; }

} // namespace mac
