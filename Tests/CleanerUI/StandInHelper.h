/*
 * Plays the part of the system cleaner in tests: it reports each request as deleted, touches no
 * file and keeps the requests so that a test can inspect them. A test sets the access to report
 * and may hook into the emptying of the trash.
 */
#pragma once

#include <CleanupEngine/SystemCleaner.h>

namespace norvale {

/// Answers for the privileged helper: every item is removed.
struct StandInHelper : SystemCleaner {
    HelperAccess access = HelperAccess::enabled;
    std::vector<DeletionRequest> cleaned, emptied;
    std::function<void()> onEmptying = [] {};

    HelperAccess helperAccess() override { return access; }
    bool isHelperNotStarted() const override { return false; }
    void installHelper() override {}
    mac::Task<DeletionReport> cleanSystemItems(std::vector<DeletionRequest> requests,
                                               std::vector<RunningAppInfo>) override {
        cleaned = requests;
        co_return DeletionReport::same(requests, DeletionResult::deleted, false);
    }
    /// The helper sees the items under paths of its own.
    mac::Task<DeletionReport> emptyTrashItems(std::vector<DeletionRequest> requests) override {
        // Runs before the requests are stored, so the callback still sees what an earlier call
        // left in emptied.
        onEmptying();
        emptied = requests;
        // Changes just the reported paths; emptied keeps the ones asked for. "/x/.Trash/a" is
        // reported as "/private/trash/a".
        for (auto& request : requests)
            request.url = "/private/trash/" + request.url.substr(request.url.rfind('/') + 1);
        co_return DeletionReport::same(requests, DeletionResult::deleted, false);
    }
};

} // namespace norvale
