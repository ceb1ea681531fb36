#pragma once

#include <Tasks/Task.h>

#include <cstdint>
#include <string>

namespace norvale {

/// What came of switching a login item.
enum class LoginItemSwitchResult : std::uint8_t {
    done,      ///< in effect now
    nextLogin, ///< stored; in effect when the user logs in again
    failed,    ///< nothing was changed, or the change wasn't confirmed
};

/// Turns the user's own launch agents off and on.
class LaunchAgentSwitching {
public:
    virtual ~LaunchAgentSwitching() = default;
    virtual mac::Task<LoginItemSwitchResult> disableAgent(std::string label) = 0;
    virtual mac::Task<LoginItemSwitchResult> enableAgent(std::string label, std::string plist) = 0;
};

} // namespace norvale
