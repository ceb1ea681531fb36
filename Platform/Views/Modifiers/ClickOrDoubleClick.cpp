/*
 * Holds a single click back for the system's double click interval, so that a second click can
 * still replace it. The waiting task is kept in the view's state, where the next click finds it.
 */
#include "ClickOrDoubleClick.h"

#include <QGuiApplication>
#include <QStyleHints>

namespace mac {

static std::chrono::milliseconds doubleClickInterval() {
    return std::chrono::milliseconds(qGuiApp ? qGuiApp->styleHints()->mouseDoubleClickInterval() : 0);
}

View ClickOrDoubleClick::body(View content, Context& context) const {
    auto waiting = context.state(TaskHandle<>());
    return content.onTapAt([waiting, actions = *this](const PointerEvent& event) {
        // Comes before the branch: the second click must stop the first one's wait, or both
        // actions would run.
        waiting->cancel();
        if (event.clicks > 1) {
            // Of more clicks only every second one is the second of two.
            if (event.clicks % 2 == 0) actions.doubleClick(event.location);
            return;
        }
        waiting.set(start([click = actions.click, at = event.location]() -> Task<void> {
            co_await sleepFor(doubleClickInterval());
            if (!isCancelled()) click(at);
        }));
    });
}

} // namespace mac
