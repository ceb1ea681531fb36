/*
 * Disables and enables launch agents in two steps: the lasting setting is stored first, then the
 * agent is unloaded or loaded in the current session. The work runs on a worker with its own copy
 * of the launchctl wrapper. A setting that can't be stored is a failure; a session that doesn't
 * follow means that the change waits for the next login.
 */
#include "LaunchctlAgentSwitch.h"

#include <LaunchdKit/LaunchdPlist.h>

#include <unistd.h>

namespace norvale {
namespace {

/// Stores whether the agent may run.
bool store(const Launchctl& launchctl, const char* verb, const std::string& label) {
    auto address = LaunchdDomain::user(getuid()).target() + "/" + label;
    // The label becomes part of the target, so it is checked before launchctl is run; an invalid
    // one counts as not stored.
    return LaunchdLabel::isValid(label) && launchctl.run({verb, address}).status == 0;
}

bool isLoaded(Launchctl& launchctl, const std::string& label) {
    return launchctl.query(label, LaunchdDomain::user(getuid())).kind == LaunchdQuery::Kind::loaded;
}

} // namespace

mac::Task<LoginItemSwitchResult> LaunchctlAgentSwitch::disableAgent(std::string label) {
    co_return co_await mac::onWorker([label = std::move(label), launchctl = launchctl_]() mutable {
        if (!store(launchctl, "disable", label)) return LoginItemSwitchResult::failed;
        // What bootout returns is ignored, because the query after it decides: an agent still
        // loaded gives nextLogin, one that is gone gives done.
        if (isLoaded(launchctl, label)) (void)launchctl.bootout(label, LaunchdDomain::user(getuid()));
        return isLoaded(launchctl, label) ? LoginItemSwitchResult::nextLogin : LoginItemSwitchResult::done;
    });
}

mac::Task<LoginItemSwitchResult> LaunchctlAgentSwitch::enableAgent(std::string label, std::string plist) {
    co_return co_await mac::onWorker(
        [label = std::move(label), plist = std::move(plist), launchctl = launchctl_]() mutable {
            if (!store(launchctl, "enable", label)) return LoginItemSwitchResult::failed;
            // An agent that is loaded already isn't loaded twice and gives done.
            if (!isLoaded(launchctl, label)) (void)launchctl.bootstrap(plist, LaunchdDomain::user(getuid()));
            return isLoaded(launchctl, label) ? LoginItemSwitchResult::done : LoginItemSwitchResult::nextLogin;
        });
}

} // namespace norvale
