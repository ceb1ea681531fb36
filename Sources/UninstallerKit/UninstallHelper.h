#pragma once

#include <LaunchdKit/LaunchdActionResult.h>
#include <SafeDelete/DeletionReport.h>
#include <SafeDelete/PutBack.h>
#include <SafeDelete/RunningAppInfo.h>
#include <Tasks/Task.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// The steps of uninstalling that need an administrator's rights. Each answers for every item, also when the helper
/// can't be reached.
class UninstallHelperOperations {
public:
    virtual ~UninstallHelperOperations() = default;

    /// Whether the helper answers. As it starts, it returns to the Trash what another one held when it died.
    virtual mac::Task<bool> start() = 0;
    virtual mac::Task<DeletionReport> trashItems(std::vector<DeletionRequest> requests, bool dryRun,
                                                 std::vector<RunningAppInfo> runningApps) = 0;
    /// Why an item was not put back; nothing for one that was.
    virtual mac::Task<std::vector<std::optional<std::string>>> putBack(std::vector<PutBackItem> items) = 0;
    /// The files are the property lists of launchd's jobs.
    virtual mac::Task<std::vector<LaunchdActionResult>> stopServices(std::vector<std::string> files) = 0;
    virtual mac::Task<std::vector<LaunchdActionResult>> startServices(std::vector<std::string> files) = 0;
};

/// The way to the privileged helper. Main thread.
class UninstallHelperProvider {
public:
    virtual ~UninstallHelperProvider() = default;

    /// Registered, allowed and answering.
    virtual bool isHelperReady() const = 0;
    /// Registered and allowed, but not answering.
    virtual bool isHelperNotStarted() const = 0;
    /// Registers the helper; the outcome shows later in the two flags.
    virtual void installHelper() = 0;
    /// Nothing when this build may not use the helper.
    virtual std::shared_ptr<UninstallHelperOperations> makeOperations() = 0;
};

} // namespace norvale
