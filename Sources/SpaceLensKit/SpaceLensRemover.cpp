#include "SpaceLensRemover.h"

#include <FileScanKit/Log.h>
#include <Files/Attributes.h>
#include <Files/Path.h>
#include <SafeDelete/SpaceLensLock.h>
#include <fmt/format.h>

namespace norvale {
namespace {

/// Whether a file stands where a folder was measured, or the other way round, or a folder above has become a link,
/// which a scan never follows. What is gone, the deleter reports.
bool hasChanged(const SpaceRemovalTarget& target) {
    auto status = mac::fileStatus(target.url);
    if (!status) return false;
    auto folder = mac::parent(target.url);
    return status->isFolder() != (target.selection.directory() != nullptr) || mac::realPath(folder) != folder;
}

DeletionRequest request(const SpaceRemovalTarget& target, const std::string& home) {
    return {.url = target.url,
            .root = SpaceLensRoots::requestRoot(target.url, home).value_or(home),
            .mode = DeletionMode::trash,
            .expectedBytes = target.bytes};
}

} // namespace

TrashRemoval SpaceLensRemoval::summary() const {
    auto tried = report;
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
    std::vector<std::optional<DeletionOutcome>> changed;
    for (const auto& target : targets) {
        changed.emplace_back();
        if (!hasChanged(target)) {
            requests.push_back(request(target, home));
            continue;
        }
        changed.back() = DeletionOutcome{request(target, home), SkipReason::changedSinceScan};
        deleter.writeOutcome(*changed.back(), dryRun);
    }
    auto changedCount = targets.size() - requests.size();
    SpaceLensRemoval removal{.report =
                                 deleter.deleteItems(requests, {.dryRun = dryRun, .progress = [&](auto done, auto) {
                                                                    if (progress)
                                                                        progress(changedCount + done, targets.size());
                                                                }})};

    auto& outcomes = removal.report.outcomes;
    TrashRecord record{.id = mac::Uuid::random(), .date = mac::now()};
    for (std::size_t i = 0; i < targets.size(); ++i) {
        if (changed[i]) outcomes.insert(outcomes.begin() + static_cast<std::ptrdiff_t>(i), *changed[i]);
        if (outcomes[i].result.kind != DeletionResult::trashed || !outcomes[i].trashedTo) continue;
        record.files.push_back({targets[i].url, *outcomes[i].trashedTo, targets[i].bytes});
        removal.removed.push_back(targets[i].selection);
    }
    Log::diskAnatomy.info(fmt::format("Remove done: dryRun={} requested={} trashed={} bytes={} problems={}", dryRun,
                                      targets.size(), record.files.size(), record.totalBytes(),
                                      removal.report.skippedCount() + removal.report.failedCount()));
    if (!record.files.empty()) removal.record = std::move(record);
    return removal;
}

} // namespace norvale
