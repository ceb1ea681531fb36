#pragma once

#include <AccessKit/AccessStore.h>
#include <LoginItemsKit/LaunchAgentSwitching.h>

namespace norvale {

/// The state of the section. Lives as long as the app. Main thread only.
class PerformanceSession {
public:
    explicit PerformanceSession(AccessStore& store, std::shared_ptr<LaunchAgentSwitching> = nullptr) : access(store) {}

    AccessStore& access;
};

} // namespace norvale
