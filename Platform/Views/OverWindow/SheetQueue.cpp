/*
 * Decides which sheet is up and moves it through its phases: none, entering, up, leaving and back
 * to none. Views report their requests to update(), which shows, refreshes, queues or dismisses
 * them. The waiting requests are held weakly, while the shown one is copied, so its content
 * outlasts the request during the way out. Later phases run from the main queue and are dropped if
 * a newer step was begun.
 */
#include "SheetQueue.h"

#include <Tasks/MainQueue.h>

#include "EnvironmentKeys.h"

namespace mac {

static constexpr double slideSeconds = 0.22;

SheetQueue::Request::~Request() {
    auto sheets = queue.lock();
    // This makes any step still pending void. The onDismiss callback isn't called on this path.
    if (!sheets || sheets->identity_ != identity || !sheets->isUp()) return;
    // The view behind it is gone, and with it perhaps what the sheet speaks of: it goes at once.
    ++sheets->steps_;
    sheets->phase_ = Phase::none;
    sheets->content_ = {};
    sheets->redraw();
    sheets->continueAfter(0, [raw = sheets.get()] { raw->showNext(); });
}

void SheetQueue::update(const std::shared_ptr<Request>& request) {
    std::erase_if(waiting_, [](auto& one) { return one.expired(); });
    auto place = std::ranges::find_if(waiting_, [&](auto& one) { return one.lock() == request; });
    bool isShown = isUp() && identity_ == request->identity;
    if (request->isWanted) {
        if (isShown) return show(*request);
        // A sheet that is already leaving doesn't count as shown, so a view that wants it again in
        // that time queues here and gets a new one afterwards.
        if (place == waiting_.end()) waiting_.push_back(request);
        if (phase_ == Phase::none) showNext();
    } else {
        if (place != waiting_.end()) waiting_.erase(place);
        if (isShown) leave();
    }
}

void SheetQueue::show(const Request& request) {
    identity_ = request.identity;
    content_ = request.content;
    environment_ = request.environment;
    onDismiss_ = request.onDismiss;
    redraw();
}

void SheetQueue::showNext() {
    while (phase_ == Phase::none && !waiting_.empty()) {
        auto next = waiting_.front().lock();
        waiting_.erase(waiting_.begin());
        if (!next || !next->isWanted) continue;
        phase_ = Phase::entering;
        ++number_;
        show(*next);
        // The entering phase lasts until the main queue's next turn, so that the sheet can be
        // drawn in its starting place before it moves.
        continueAfter(0, [this] {
            phase_ = Phase::up;
            redraw();
        });
    }
}

void SheetQueue::leave() {
    phase_ = Phase::leaving;
    redraw();
    continueAfter(environment_[env::reduceMotion] ? 0 : slideSeconds, [this] {
        phase_ = Phase::none;
        content_ = {};
        redraw();
        // The callback is taken out first, so it runs once. The phase is already none, so a
        // request it makes can be shown at once; showNext() then finds the phase taken and does
        // nothing.
        if (auto done = std::exchange(onDismiss_, {})) done();
        showNext();
    });
}

// The step number is taken when the work is posted. If a sheet starts to leave as step 5 and its
// request dies, the counter moves on and step 5 does nothing when its time comes.
void SheetQueue::continueAfter(double seconds, std::function<void()> next) {
    auto go = [weak = weak_from_this(), step = ++steps_, next = std::move(next)] {
        auto self = weak.lock();
        if (self && self->steps_ == step) next();
    };
    if (seconds > 0)
        MainQueue::postAfter(std::chrono::nanoseconds(std::int64_t(seconds * 1e9)), std::move(go));
    else
        MainQueue::post(std::move(go));
}

} // namespace mac
