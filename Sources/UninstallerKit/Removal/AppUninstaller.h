#pragma once

#include "UninstallHelper.h"
#include "UninstallPlan.h"
#include "UninstallReport.h"

#include <LoginItemsKit/OpenAtLogin.h>
#include <SafeDelete/SafeDeleter.h>
#include <Tasks/Task.h>

#include <functional>
#include <memory>
#include <vector>

namespace norvale {

/// Carries out a plan, app by app: the app first, then its files. An app that can't go keeps its files.
///
/// Cancelling the task ends the run between two apps. Lives until its task has ended.
struct AppUninstaller {
    /// Called after each app, and after the shared files, with all that was done so far: it can be written down at
    /// once.
    using Progress = std::function<void(const UninstallReport& soFar, std::size_t appCount)>;

    SafeDeleter applicationsDeleter;
    SafeDeleter homeDeleter;
    std::shared_ptr<UninstallHelperOperations> helper;  ///< may be missing
    std::shared_ptr<OpenAtLoginAppEntries> openAtLogin; ///< may be missing

    mac::Task<UninstallReport> run(UninstallPlan plan, bool dryRun, std::vector<RunningAppInfo> runningApps,
                                   Progress progress = {}) const;
};

} // namespace norvale
