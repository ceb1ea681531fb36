#pragma once

#include "LaunchAgentSwitching.h"
#include "OpenAtLogin.h"
#include "RemovedLoginItem.h"
#include "SharedFileListReader.h"

#include <CoreKit/RecordStore.h>

#include <memory>

namespace norvale {

/// Turns login items on and off. An app is taken off the list "Open at Login" only once it is noted, so that it can
/// always be added again.
struct LoginItemSwitcher {
    std::shared_ptr<LaunchAgentSwitching> agents; ///< launch agents can't be switched without it
    RecordStore<RemovedLoginItem> store;
    std::shared_ptr<OpenAtLoginEditing> editor = std::make_shared<SharedFileListReader>();

    /// The switcher must live until the task has ended.
    mac::Task<LoginItemSwitchResult> switchItem(LoginItem item, bool on) const;

private:
    mac::Task<LoginItemSwitchResult> switchAgent(const LoginItem& item, bool on) const;
    bool switchOpenAtLogin(const LoginItem& item, bool on) const;
    bool turnOn(const std::string& path) const;
    bool turnOff(const LoginItem& item) const;
    std::vector<RemovedLoginItem> recordsOf(const std::string& path) const;
};

} // namespace norvale
