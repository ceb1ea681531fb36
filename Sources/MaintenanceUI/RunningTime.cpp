/*
 * Shows the time since start and renews it each second until its task is cancelled.
 */
#include "RunningTime.h"

#include <fmt/format.h>

namespace norvale {

using namespace std::chrono;

std::string RunningTime::text(nanoseconds duration) {
    auto seconds = std::max<long long>(0, duration_cast<std::chrono::seconds>(duration).count());
    // 3723 seconds give 1, 2 and 3, written 1:02:03; 7 seconds give 0:07.
    auto hours = seconds / 3600, minutes = seconds / 60 % 60;
    return hours > 0 ? fmt::format("{}:{:02}:{:02}", hours, minutes, seconds % 60)
                     : fmt::format("{}:{:02}", minutes, seconds % 60);
}

View RunningTime::body(Context& context) const {
    auto now = context.state(mac::now());
    auto count = [start = start, now]() -> Task<void> {
        while (!isCancelled()) {
            // Sleeps up to the next full second since start, 0.7 s when 2.3 s have passed, so
            // delays don't add up.
            co_await sleepFor(1s - (mac::now() - start) % 1s);
            now.set(mac::now());
        }
    };
    return Text(text(now.get() - start)).monospacedDigits().task(count);
}

} // namespace norvale
