#pragma once

#include "UninstallHelper.h"
#include "UninstallPlan.h"
#include "UninstallRecorder.h"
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
    /// Called after each app, also after one that was left alone because the run was cancelled.
    using Progress = std::function<void(std::size_t done, std::size_t total)>;

    SafeDeleter applicationsDeleter;
    SafeDeleter homeDeleter;
    std::shared_ptr<UninstallHelperOperations> helper;  ///< may be missing
    std::shared_ptr<OpenAtLoginAppEntries> openAtLogin; ///< may be missing
    std::shared_ptr<UninstallRecorder> recorder;        ///< may be missing

    mac::Task<UninstallReport> run(UninstallPlan plan, bool dryRun, std::vector<RunningAppInfo> runningApps,
                                   Progress progress = {}) const;
};

} // namespace norvale
