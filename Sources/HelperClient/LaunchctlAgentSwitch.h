#pragma once

#include <LaunchdKit/Launchctl.h>
#include <LoginItemsKit/LaunchAgentSwitching.h>
#include <LoginItemsKit/Log.h>

namespace norvale {

/// Switches launch agents of the user who runs the app, with launchctl.
class LaunchctlAgentSwitch : public LaunchAgentSwitching {
public:
    explicit LaunchctlAgentSwitch(Launchctl launchctl = Launchctl(Log::loginItems)) : launchctl_(launchctl) {}

    mac::Task<LoginItemSwitchResult> disableAgent(std::string label) override;
    mac::Task<LoginItemSwitchResult> enableAgent(std::string label, std::string plist) override;

private:
    Launchctl launchctl_;
};

} // namespace norvale
