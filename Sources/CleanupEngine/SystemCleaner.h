#pragma once

#include "HelperAccess.h"

#include <SafeDelete/DeletionReport.h>
#include <SafeDelete/RunningAppInfo.h>
#include <Tasks/Task.h>

#include <vector>

namespace norvale {

/// Removes as administrator what the user's own rights don't allow. Main thread. Whatever goes wrong, every request has
/// an outcome that says so.
class SystemCleaner {
public:
    virtual ~SystemCleaner() = default;

    /// Asks the system anew.
    virtual HelperAccess helperAccess() = 0;
    /// The helper is switched on but doesn't answer.
    virtual bool isHelperNotStarted() const = 0;
    /// Registers the helper; the system may ask the user to allow it.
    virtual void installHelper() = 0;

    /// Cancelling the task that waits stops the removal.
    virtual mac::Task<DeletionReport> cleanSystemItems(std::vector<DeletionRequest> requests,
                                                       std::vector<RunningAppInfo> runningApps) = 0;
    /// Removes items in the user's Trash.
    virtual mac::Task<DeletionReport> emptyTrashItems(std::vector<DeletionRequest> requests) = 0;
};

} // namespace norvale
