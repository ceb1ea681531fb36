#pragma once

namespace norvale {

/// How an edition that updates itself joins the app. Main thread.
class AppUpdater {
public:
    virtual ~AppUpdater() = default;

    /// Once, at the end of the launch.
    virtual void start() = 0;
    /// What "Check for Updates…" does.
    virtual void checkForUpdates() = 0;
};

} // namespace norvale
