/*
 * Turns the outcomes of deletion runs into the summary of a Trash removal: the paths handled, the
 * bytes freed, the problems, and a record of where files went. A single run is read from its
 * finished report by trashRecord, trashProblems and trashRemoval. A removal in batches keeps its
 * state in a TrashTally, which moveToTrash adds to and finish copies into one TrashRemoval.
 */
#include "TrashTally.h"

#include <Files/Path.h>

namespace norvale {

static std::string reasonText(const DeletionResult& result) {
    return result.kind == DeletionResult::skipped ? result.reason.localizedText() : result.message;
}

// An item without a known place in the Trash is left out, since a record pairs the old path with
// the new one. A dry run therefore gives no record.
std::optional<TrashRecord> trashRecord(const DeletionReport& report) {
    TrashRecord record{mac::Uuid::random(), mac::now(), {}};
    for (const auto& [request, result, trashedTo] : report.outcomes)
        if (result == DeletionResult::trashed && trashedTo)
            record.files.push_back({request.url, *trashedTo, request.expectedBytes});
    if (record.files.empty()) return std::nullopt;
    return record;
}

std::vector<TrashProblem> trashProblems(const DeletionReport& report) {
    std::vector<TrashProblem> problems;
    for (const DeletionOutcome& outcome : report.outcomes)
        if (!outcome.result.isHandled())
            problems.push_back({mac::lastComponent(outcome.request.url), reasonText(outcome.result)});
    return problems;
}

TrashRemoval trashRemoval(const DeletionReport& report, const std::optional<TrashRecord>& record) {
    TrashRemoval removal{.dryRun = report.dryRun, .record = record, .problems = trashProblems(report)};
    for (const DeletionOutcome& outcome : report.outcomes)
        if (outcome.result == DeletionResult::wouldDelete || outcome.trashedTo)
            removal.handledPaths.insert(outcome.request.url);
    // Without a record freedBytes stays 0, even when a dry run has filled handledPaths.
    if (record) removal.freedBytes = record->totalBytes();
    return removal;
}

void TrashTally::addProblem(const std::string& path, std::string reason) {
    problems.push_back({mac::lastComponent(path), std::move(reason)});
}

std::set<std::string> TrashTally::moveToTrash(const std::vector<File>& files, const std::string& root, bool dryRun,
                                              const SafeDeleter& deleter, const LastLook& mayMove) {
    // Built in the order of `files`, because isStillMeant gets an index into the requests and uses
    // it for `files`.
    std::vector<DeletionRequest> requests;
    for (const auto& [path, bytes] : files)
        requests.push_back({.url = path, .root = root, .mode = DeletionMode::trash, .expectedBytes = bytes});
    std::set<std::string> refused;
    const auto isStillMeant = [&](std::size_t file, const mac::FileStatus& now) {
        // An empty mayMove lets the file through. A refused path is remembered so that the loop
        // below doesn't add a second problem for it.
        if (!mayMove || mayMove(file, now)) return true;
        refused.insert(files[file].path);
        return false;
    };
    auto report = deleter.deleteItems(requests, {.dryRun = dryRun, .logs = false, .isStillMeant = isStillMeant});

    std::set<std::string> handledNow;
    for (const auto& [request, result, trashedTo] : report.outcomes) {
        if (result.isHandled()) {
            handledNow.insert(request.url);
            if (trashedTo) trashed.push_back({request.url, *trashedTo, request.expectedBytes});
        } else if (result == SkipReason::cancelled) {
            // The section has already counted the whole batch as tried, so a cancelled file is
            // taken out again. With 10 files requested and a first batch of 4, 1 of them
            // cancelled, triedCount goes from 4 to 3 and finish reports 7 as not tried.
            --triedCount;
        } else if (!refused.contains(request.url)) {
            addProblem(request.url, reasonText(result));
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
