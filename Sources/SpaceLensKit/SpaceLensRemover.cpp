/*
 * Moves the chosen items to the Trash and tells what became of each. Targets become requests in
 * the same order, and the deleter's outcomes are matched to them again by index. Those that
 * arrived make up the record for put back, which summary() later joins with the report.
 */
#include "SpaceLensRemover.h"

#include <FileScanKit/Log.h>
#include <Files/Attributes.h>
#include <SafeDelete/SpaceLensLock.h>
#include <fmt/format.h>

namespace norvale {
namespace {

DeletionRequest request(const SpaceRemovalTarget& target, const std::string& home) {
    return {.url = target.url,
            .root = SpaceLensRoots::requestRoot(target.url, home).value_or(home),
            .mode = DeletionMode::trash,
            .expectedBytes = target.bytes};
}

} // namespace

TrashRemoval SpaceLensRemoval::summary() const {
    auto tried = report;
    // Cancelled outcomes leave the copy, not the report, so the difference in size is the number
    // not tried: 5 outcomes with 2 cancelled give 2.
    std::erase_if(tried.outcomes,
                  [](const DeletionOutcome& outcome) { return outcome.result == SkipReason::cancelled; });
    auto summary = trashRemoval(tried, record);
    summary.notTriedCount = std::ssize(report.outcomes) - std::ssize(tried.outcomes);
    return summary;
}

SpaceLensRemoval SpaceLensRemover::remove(const std::vector<SpaceRemovalTarget>& targets, bool dryRun,
                                          std::function<void(std::size_t, std::size_t)> progress) const {
    deleter.writeJournal(fmt::format("SPACE-LENS {} items{}", targets.size(), dryRun ? " [DRY]" : ""));

    std::vector<DeletionRequest> requests;
    std::vector<std::expected<mac::FileStatus, int>> atFirst;
    for (const auto& target : targets) {
        requests.push_back(request(target, home));
        // Read for all targets before the first move, so that a file that takes another's place in
        // the meantime is noticed.
        atFirst.push_back(mac::fileStatus(target.url));
    }
    // The map knows only whether it measured a file or a folder. Moving many takes a while, in which others may come.
    const auto isStillMeant = [&](std::size_t i, const mac::FileStatus& now) {
        const bool wasFolder = targets[i].selection.directory() != nullptr;
        // An item whose status couldn't be read at first never passes.
        return now.isFolder() == wasFolder && atFirst[i] && now.isOfSameFile(*atFirst[i]);
    };
    SpaceLensRemoval removal{.report = deleter.deleteItems(
                                 requests, {.dryRun = dryRun, .progress = progress, .isStillMeant = isStillMeant})};

    const auto& outcomes = removal.report.outcomes;
    TrashRecord record{.id = mac::Uuid::random(), .date = mac::now()};
    for (std::size_t i = 0; i < targets.size(); ++i) {
        // Without its place in the Trash an item couldn't be put back, so it isn't recorded.
        if (outcomes[i].result.kind != DeletionResult::trashed || !outcomes[i].trashedTo) continue;
        record.files.push_back({targets[i].url, *outcomes[i].trashedTo, targets[i].bytes});
        removal.removed.push_back(targets[i].selection);
    }
    Log::diskAnatomy.info(fmt::format("Remove done: dryRun={} requested={} trashed={} bytes={} problems={}", dryRun,
                                      targets.size(), record.files.size(), record.totalBytes(),
                                      removal.report.skippedCount() + removal.report.failedCount()));
    // Moved only after the log line, which still reads it.
    if (!record.files.empty()) removal.record = std::move(record);
    return removal;
}

} // namespace norvale
