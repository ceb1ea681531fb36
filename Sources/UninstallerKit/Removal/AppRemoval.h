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
    mac::Task<std::size_t> removeFromLogin(std::vector<std::uint32_t> entries) const;
    /// The app isn't removed, so its files stay.
    AppUninstallOutcome keepingAll(DeletionOutcome bundle) const;

    const AppUninstaller& uninstaller_;
    const UninstallJob& job_;
    const TrashMover& mover_;
};

} // namespace norvale
