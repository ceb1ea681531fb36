/*
 * Declares the uninstaller's operations as calls to one helper, whose address is fixed at
 * construction. The methods return tasks, and their results come from the helper's replies or from
 * the failure of the call.
 */
#pragma once

#include "HelperCalls.h"

#include <UninstallerKit/UninstallHelper.h>

namespace norvale {

/// The helper's part in uninstalling an app.
class HelperUninstallOperations : public UninstallHelperOperations {
public:
    explicit HelperUninstallOperations(HelperAddress helper) : helper_(std::move(helper)) {}

    mac::Task<bool> start() override;
    mac::Task<DeletionReport> trashItems(std::vector<DeletionRequest> requests, bool dryRun,
                                         std::vector<RunningAppInfo> runningApps) override;
    mac::Task<std::vector<std::optional<std::string>>> putBack(std::vector<PutBackItem> items) override;
    mac::Task<std::vector<LaunchdActionResult>> stopServices(std::vector<std::string> files) override;
    mac::Task<std::vector<LaunchdActionResult>> startServices(std::vector<std::string> files) override;

private:
    // Copied into the calls, not moved, because one object serves several operations in turn.
    HelperAddress helper_;
};

} // namespace norvale
