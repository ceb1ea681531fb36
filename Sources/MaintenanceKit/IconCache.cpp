/*
 * Clears the system's icon cache by posting a notification, then polls the link count of the store
 * folder until it has fallen. A refused request and a wait that runs out both end up as the error
 * of the report's step.
 */
#include "IconCache.h"

#include <Files/FolderLinks.h>
#include <Messages/SystemNotification.h>
#include <Tasks/ContinuousClock.h>

namespace norvale {
namespace {

using namespace std::chrono_literals;

constexpr const char* store = "/Library/Caches/com.apple.iconservices.store";
constexpr const char* notification = "com.apple.iconservicesd.clearCache.immediately";

/// Each item in the store counts as a link to it.
constexpr std::size_t leastLinksOfFullStore = 3;

MaintenanceReport report(std::optional<std::string> error) { return {{{"Clear icon cache", std::move(error)}}}; }

} // namespace

mac::Task<MaintenanceReport> IconCache::clear() {
    // Has to come before the request: a count taken later could already be the lower one, and no
    // drop would be seen.
    auto before = mac::folderLinkCount(store);
    if (auto status = mac::postSystemNotification(notification); status != 0)
        co_return report("macOS did not accept the request (" + std::to_string(status) + ").");

    auto isCleared = [&] {
        auto now = mac::folderLinkCount(store);
        // With 40 links before, 39 or fewer now count as cleared. With 2 before, or no count at
        // all, there is no drop to wait for, so the first check ends the loop.
        return !before || *before < leastLinksOfFullStore || !now || *now < *before;
    };
    auto deadline = mac::ContinuousClock::now() + 5s;
    while (!isCleared()) {
        if (mac::ContinuousClock::now() >= deadline || mac::isCancelled())
            co_return report("macOS did not clear the cache. It accepts one request per minute; try again later.");
        co_await mac::sleepFor(50ms);
    }
    co_return report({});
}

} // namespace norvale
