#include "TrashMover.h"

namespace norvale {

mac::Task<std::vector<DeletionOutcome>> TrashMover::move(const SafeDeleter& deleter,
                                                         std::vector<DeletionRequest> requests) const {
    if (requests.empty()) co_return {};
    auto report = co_await mac::onWorker(
        [&] { return deleter.deleteItems(requests, {.dryRun = dryRun, .runningApps = runningApps}); });
    co_return std::move(report.outcomes);
}

mac::Task<std::vector<DeletionOutcome>> TrashMover::moveViaHelper(std::vector<DeletionRequest> requests) const {
    if (requests.empty()) co_return {};
    if (!helper)
        co_return DeletionReport::same(requests, DeletionResult::failure(0, "helper not available"), dryRun).outcomes;
    auto report = co_await helper->trashItems(std::move(requests), dryRun, runningApps);
    co_return std::move(report.outcomes);
}

} // namespace norvale
