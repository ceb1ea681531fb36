#include "TrashMover.h"

#include "Log.h"

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

/// A helper that died, or that can't be heard, may have moved the items all the same.
void findMoved(std::vector<DeletionOutcome>& outcomes, const std::vector<LeavingItem>& items) {
    auto hasFailed = [](const DeletionOutcome& outcome) { return outcome.result.kind == DeletionResult::failed; };
    if (std::ranges::none_of(outcomes, hasFailed)) return;
    const auto found = LeavingItem::findInTrash(items);
    for (DeletionOutcome& outcome : outcomes) {
        auto item = std::ranges::find(found, outcome.request.url, &TrashedItem::original);
        if (!hasFailed(outcome) || item == found.end()) continue;
        Log::uninstaller.info(fmt::format("Uninstall: {} is in the Trash, though not reported ({})",
                                          outcome.request.url, outcome.result.message));
        outcome.result = DeletionResult::trashed;
        outcome.trashedTo = item->trashed;
    }
}

} // namespace

mac::Task<std::vector<DeletionOutcome>> TrashMover::move(const SafeDeleter& deleter,
                                                         std::vector<DeletionRequest> requests) const {
    if (requests.empty()) co_return {};
    auto report = co_await mac::onWorker([&] {
        auto noting = deleter;
        if (recorder) {
            recorder->noteLeaving(requests);
            noting.onOutcome = [&](const DeletionOutcome& outcome) { recorder->noteOutcome(outcome); };
        }
        return noting.deleteItems(requests, {.dryRun = dryRun, .runningApps = runningApps});
    });
    co_return std::move(report.outcomes);
}

mac::Task<std::vector<DeletionOutcome>> TrashMover::moveViaHelper(std::vector<DeletionRequest> requests) const {
    if (requests.empty()) co_return {};
    if (!helper)
        co_return DeletionReport::same(requests, DeletionResult::failure(0, "helper not available"), dryRun).outcomes;
    const auto leaving =
        co_await mac::onWorker([&] { return recorder ? recorder->noteLeaving(requests) : std::vector<LeavingItem>(); });
    auto report = co_await helper->trashItems(std::move(requests), dryRun, runningApps);
    co_await mac::onWorker([&] {
        findMoved(report.outcomes, leaving);
        for (const DeletionOutcome& outcome : report.outcomes)
            if (recorder) recorder->noteOutcome(outcome);
    });
    co_return std::move(report.outcomes);
}

} // namespace norvale
