/*
 * Sums up the outcomes of a leftover removal and turns them into an entry for the uninstall
 * history. The counts and the entry are derived from the outcomes on each call, so they follow
 * whatever has been appended.
 */
#include "LeftoverReport.h"

#include <SafeDelete/BirthDate.h>

#include <algorithm>

namespace norvale {

// Adds up the sizes expected by the requests, not measured ones. Handled items of 300 and 0 bytes
// and a failed one of 200 give 300.
std::int64_t LeftoverReport::freedBytes() const {
    std::int64_t bytes = 0;
    for (const DeletionOutcome& outcome : outcomes)
        if (outcome.result.isHandled()) bytes += outcome.request.expectedBytes;
    return bytes;
}

std::size_t LeftoverReport::handledCount() const {
    return static_cast<std::size_t>(
        std::ranges::count_if(outcomes, [](const DeletionOutcome& outcome) { return outcome.result.isHandled(); }));
}

std::size_t LeftoverReport::problemCount() const { return outcomes.size() - handledCount(); }

std::optional<UninstallRecord> LeftoverReport::historyRecord(mac::Date date) const {
    if (dryRun) return std::nullopt;
    UninstallRecord record{.id = mac::Uuid::random(), .date = date, .bytes = freedBytes(), .isLeftovers = true};
    // An item gets an entry only if its place in the Trash is known. Others that were handled
    // still count in bytes.
    for (const DeletionOutcome& outcome : outcomes)
        if (outcome.result == DeletionResult::trashed && outcome.trashedTo)
            record.entries.push_back({.original = outcome.request.url,
                                      .trashed = *outcome.trashedTo,
                                      .birth = birthDate(*outcome.trashedTo)});
    if (record.entries.empty()) return std::nullopt;
    for (const std::string& group : groups)
        record.apps.push_back({.name = group, .bundleIdentifier = group});
    // Needs the finished entries, so it comes after the loop that fills them.
    record.services = UninstallRecord::recordedServices(services, record.entries);
    if (!finderURLs.empty()) record.hadFinderItems = true;
    return record;
}

} // namespace norvale
