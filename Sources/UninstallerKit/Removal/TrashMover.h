#pragma once

#include "UninstallHelper.h"
#include "UninstallRecorder.h"

#include <SafeDelete/SafeDeleter.h>
#include <Tasks/Task.h>

#include <memory>
#include <vector>

namespace norvale {

/// The two ways to the Trash during one removal: by the app itself, and by the helper. Both answer for every request,
/// in order, and note what moves. Lives until its tasks have ended.
struct TrashMover {
    std::shared_ptr<UninstallHelperOperations> helper; ///< may be missing: then its requests fail
    bool dryRun = false;
    std::vector<RunningAppInfo> runningApps;
    std::shared_ptr<UninstallRecorder> recorder; ///< may be missing

    mac::Task<std::vector<DeletionOutcome>> move(const SafeDeleter& deleter,
                                                 std::vector<DeletionRequest> requests) const;
    mac::Task<std::vector<DeletionOutcome>> moveViaHelper(std::vector<DeletionRequest> requests) const;
};

} // namespace norvale
