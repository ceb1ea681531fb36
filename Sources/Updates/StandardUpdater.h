#pragma once

#include "UpdateFeed.h"

#include <Services/Bundle.h>
#include <Tasks/Task.h>

#include <chrono>

namespace norvale {

class UpdaterDelegate {
public:
    virtual ~UpdaterDelegate() = default;
    virtual void didFindUpdate(const UpdateItem& item) = 0;
    virtual void didNotFindUpdate() = 0;
    virtual void willInstallUpdate(const UpdateItem& item) = 0;
    virtual void didAbort(const UpdateError& error) = 0;
};

/// Takes the place of a software-update framework: it looks for a newer version and tells the user. It downloads and
/// installs nothing. Main thread.
class StandardUpdater {
public:
    StandardUpdater(const mac::Bundle& bundle, UpdaterDelegate& delegate);

    /// From now on it checks by itself, at once and then after each interval.
    void start();
    bool checksAutomatically() const { return true; }
    std::chrono::duration<double> checkInterval() const { return std::chrono::hours(24); }

    /// The user asked, and gets an answer in any case. Without `start`, nothing is checked.
    void checkForUpdates();

private:
    mac::Task<> check(bool isAskedFor);
    mac::Task<> checkRegularly();

    const std::string appName_, feedURL_, version_, displayVersion_;
    UpdaterDelegate& delegate_;
    mac::TaskHandle<> regularChecks_, check_;
};

} // namespace norvale
