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

bool isNoted = false;
std::uint64_t count = 0;

void tellSubscribers() {
    isNoted = false;
    std::erase_if(subscribers(), [](auto& subscriber) { return subscriber.expired(); });
    for (auto& subscriber : std::vector(subscribers()))
        if (auto live = subscriber.lock()) live->changed();
}

} // namespace

std::shared_ptr<void> Observation::subscribe(std::function<void()> changed) {
    auto subscriber = std::make_shared<Subscriber>(std::move(changed));
    subscribers().push_back(subscriber);
    return subscriber;
}

void Observation::noteChange() {
    assert(MainQueue::isMainThread());
    ++count;
    if (!std::exchange(isNoted, true)) MainQueue::atEndOfTurn(tellSubscribers);
}

std::uint64_t Observation::changeCount() { return count; }

} // namespace mac
