#pragma once

#include "StagedUpdate.h"

#include <Tasks/Task.h>

#include <chrono>

namespace mac {
struct Alert;
}

namespace norvale {

class UpdaterDelegate {
public:
    virtual ~UpdaterDelegate() = default;
    virtual void didFindUpdate(const UpdateItem& item) = 0;
    virtual void didNotFindUpdate() = 0;
    virtual void willInstallUpdate(const UpdateItem& item) = 0;
    virtual void didAbort(const UpdateError& error) = 0;
};

/// Takes the place of a software-update framework: looks for a newer version, makes it ready, and installs it when the
/// user agrees. Main thread.
class StandardUpdater {
public:
    StandardUpdater(const mac::Bundle& bundle, UpdaterDelegate& delegate);

    /// From now on it checks by itself, at once and then after each interval.
    void start();
    bool checksAutomatically() const { return true; }
    std::chrono::duration<double> checkInterval() const { return std::chrono::hours(24); }

    /// The user asked, and gets an answer in any case. Without `start`, nothing is checked.
    void checkForUpdates();

    /// To be called when the app has ended. After an installation the new version goes on in this process, and the call
    /// doesn't return.
    void relaunchIfInstalled();

private:
    mac::Task<> checkRegularly();
    mac::Task<> check();
    void offer(const UpdateItem& item, std::unique_ptr<StagedUpdate> update);
    void abort(const UpdateError& error, const mac::Alert& alert);
    void answer(const mac::Alert& alert);

    const mac::Bundle app_;
    const std::string appName_, displayVersion_;
    UpdaterDelegate& delegate_;
    mac::TaskHandle<> regularChecks_, check_;
    /// The check that runs, whoever began it.
    bool isAskedFor_ = false;
    std::unique_ptr<StagedUpdate> installed_;
};

} // namespace norvale
