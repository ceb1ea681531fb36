/*
 * Turns the system's list of power assertions into the programs that keep the Mac awake, leaving
 * out those that lie in the folders of macOS. current() fetches the assertions and passes them to
 * among(), which gets its path lookup as a parameter and so works on a given list without asking
 * the system.
 */
#include "SleepBlocker.h"

#include "OpenApp.h"
#include "SystemPaths.h"

#include <CoreKit/AppBundlePath.h>
#include <Services/Process.h>

#include <algorithm>

namespace norvale {
namespace {

constexpr std::string_view countedTypes[] = {"PreventUserIdleSystemSleep", "PreventUserIdleDisplaySleep",
                                             "NoIdleSleepAssertion", "NoDisplaySleepAssertion"};

std::string nameOf(pid_t pid, const std::optional<std::string>& path) {
    return path ? appDisplayName(AppBundlePath::bundlePath(*path).value_or(*path)) : "pid " + std::to_string(pid);
}

} // namespace

std::optional<std::vector<SleepBlocker>> SleepBlocker::current() {
    const auto assertions = mac::powerAssertions();
    if (!assertions) return {};
    return among(*assertions, mac::ProcessList::shownExecutablePath);
}

std::vector<SleepBlocker> SleepBlocker::among(const std::vector<mac::PowerAssertion>& assertions,
                                              const std::function<std::optional<std::string>(pid_t)>& pathOf) {
    std::vector<SleepBlocker> blockers;
    for (const auto& [pid, type, reason] : assertions) {
        if (std::ranges::count(countedTypes, type) == 0) continue;
        const auto path = pathOf(pid);
        // A process without a known path is kept, as nothing shows that it belongs to macOS;
        // nameOf() then falls back to its pid.
        if (!path || !isSystemPath(*path)) blockers.push_back({pid, nameOf(pid, path), reason});
    }
    // Stable, so that entries with the same name stay in the order of the assertions.
    std::ranges::stable_sort(blockers, {}, &SleepBlocker::name);
    return blockers;
}

} // namespace norvale
