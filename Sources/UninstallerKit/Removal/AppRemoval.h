#pragma once

#include "AppUninstaller.h"
#include "TrashMover.h"

namespace norvale {

/// The removal of one app of a plan.
class AppRemoval {
public:
    AppRemoval(const AppUninstaller& uninstaller, const UninstallJob& job, const TrashMover& mover) :
        uninstaller_(uninstaller), job_(job), mover_(mover) {}

    mac::Task<AppUninstallOutcome> run() const;

private:
    mac::Task<AppUninstallOutcome> removeAppWithFiles() const;
    mac::Task<AppUninstallOutcome> removeFilesOnly() const;
    mac::Task<std::vector<DeletionOutcome>> removeFiles() const;
    /// Answers what no longer opens at login.
    mac::Task<std::vector<std::string>> removeFromLogin(std::vector<OpenAtLoginAppEntry> entries) const;
    /// The app isn't removed, so its files stay.
    AppUninstallOutcome keepingAll(DeletionOutcome bundle) const;

    const AppUninstaller& uninstaller_;
    const UninstallJob& job_;
    const TrashMover& mover_;
};

} // namespace norvale
