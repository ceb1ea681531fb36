/*
 * Sends files to a SafeDeleter in Trash mode and adds up what came of them. Each moveToTrash adds
 * to the fields that finish then reads, so finish belongs after the last batch. It makes one
 * TrashRemoval of them, with a history record only if something got a place in the Trash.
 */
#include "TrashTally.h"

#include <Files/Path.h>

namespace norvale {

void TrashTally::addProblem(const std::string& path, std::string reason) {
    problems.push_back({mac::lastComponent(path), std::move(reason)});
}

std::set<std::string> TrashTally::moveToTrash(const std::vector<File>& files, const std::string& root, bool dryRun,
                                              const SafeDeleter& deleter) {
    std::vector<DeletionRequest> requests;
    for (const auto& [path, bytes] : files)
        requests.push_back({.url = path, .root = root, .mode = DeletionMode::trash, .expectedBytes = bytes});
    auto report = deleter.deleteItems(requests, {.dryRun = dryRun, .logs = false});

    std::set<std::string> handledNow;
    for (const auto& [request, result, trashedTo] : report.outcomes) {
        if (result.isHandled()) {
            handledNow.insert(request.url);
            // A file handled without a place in the Trash counts as handled but gets no entry in
            // the record.
            if (trashedTo) trashed.push_back({request.url, *trashedTo, request.expectedBytes});
        } else if (result == SkipReason::cancelled) {
            // Taken out of the tried ones, so that finish reports it as not tried: with 10
            // requested, 8 tried and 2 of these cancelled, 10 - 6 = 4.
            --triedCount;
        } else {
            bool isSkipped = result.kind == DeletionResult::skipped;
            addProblem(request.url, isSkipped ? result.reason.localizedText() : result.message);
        }
    }
    handled.insert(handledNow.begin(), handledNow.end());
    return handledNow;
}

TrashRemoval TrashTally::finish(bool dryRun, std::int64_t requested) const {
    TrashRemoval removal{
        .dryRun = dryRun,
        .handledPaths = handled,
        .freedBytes = freedBytes,
        .problems = problems,
        .notTriedCount = requested - triedCount,
    };
    if (!trashed.empty()) removal.record = TrashRecord{mac::Uuid::random(), mac::now(), trashed};
    return removal;
}

} // namespace norvale
