#include "ChromiumCleaner.h"

#include "ChromiumProfile.h"
#include "ChromiumTables.h"

#include <Files/Attributes.h>
#include <Files/Path.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

/// They know visited pages, too.
constexpr std::string_view historyFiles[] = {"Favicons", "Top Sites", "Shortcuts", "Network Action Predictor",
                                             "Visited Links"};
/// A database and the files that SQLite keeps beside it.
constexpr std::string_view suffixes[] = {"", "-journal", "-wal", "-shm"};

PrivacyRemovalFailure removalFailure(const DatabaseEditFailure& failure) {
    switch (failure.kind) {
    case DatabaseEditFailure::inUse: return PrivacyRemovalFailure::appOpen;
    case DatabaseEditFailure::unknownFormat: return PrivacyRemovalFailure::unknownFormat;
    case DatabaseEditFailure::damaged: return PrivacyRemovalFailure::damaged;
    case DatabaseEditFailure::sqlite: break;
    }
    return PrivacyRemovalFailure::notWritable;
}

} // namespace

PrivacyRemovalResult ChromiumCleaner::remove(PrivacyTraceKind kind) const {
    switch (kind) {
    case PrivacyTraceKind::history: {
        auto result = clearTables("History", ChromiumTables::history);
        return result == PrivacyRemovalResult::removed ? removeHistoryFiles() : result;
    }
    case PrivacyTraceKind::searches: return clearTables("History", ChromiumTables::searches);
    case PrivacyTraceKind::downloads: return clearTables("History", ChromiumTables::downloads);
    case PrivacyTraceKind::formEntries: return clearTables("Web Data", ChromiumTables::forms);
    case PrivacyTraceKind::recentTabs: return removeTabs();
    default: return PrivacyRemovalFailure::notAllowed;
    }
}

PrivacyRemovalResult ChromiumCleaner::clearTables(const std::string& name,
                                                  const DatabaseEditor::TableChooser& chooser) const {
    const auto file = request(name);
    if (auto reason = deleter.skipReason(file, openApps.list()))
        return reason->kind == SkipReason::appRunning ? PrivacyRemovalFailure::appOpen
                                                      : PrivacyRemovalFailure::notAllowed;
    const auto removed = editor.edit(file.url, chooser);
    if (removed) {
        deleter.writeJournal(fmt::format("PRIVACY cleared rows={} in {} {}", *removed, bundleID, name));
        return PrivacyRemovalResult::removed;
    }
    const DatabaseEditFailure& failure = removed.error();
    deleter.writeJournal(fmt::format("PRIVACY FAILED ({}) in {} {}", failure.text(), bundleID, name));
    if (failure.keptBackup)
        deleter.writeJournal(
            fmt::format("PRIVACY kept a sound copy of {} {} at {}", bundleID, name, *failure.keptBackup));
    return removalFailure(failure);
}

PrivacyRemovalResult ChromiumCleaner::removeHistoryFiles() const {
    openApps.lookAgain();
    std::vector<DeletionRequest> requests;
    for (auto name : historyFiles)
        for (auto suffix : suffixes)
            requests.push_back(request(fmt::format("{}{}", name, suffix)));
    return deleteExisting(std::move(requests));
}

PrivacyRemovalResult ChromiumCleaner::removeTabs() const {
    std::vector<DeletionRequest> requests;
    for (auto name : ChromiumProfile::tabFolders) {
        requests.push_back(request(std::string(name)));
        requests.back().root = requests.back().url;
        requests.back().contentsOnly = true;
    }
    return deleteExisting(std::move(requests));
}

DeletionRequest ChromiumCleaner::request(const std::string& name) const {
    return {
        .url = mac::joined(profile, name), .root = profile, .mode = DeletionMode::remove, .ownerBundleIDs = {bundleID}};
}

PrivacyRemovalResult ChromiumCleaner::deleteExisting(std::vector<DeletionRequest> requests) const {
    std::erase_if(requests, [](const DeletionRequest& request) { return !mac::fileExists(request.url); });
    return PrivacyRemovalResult(deleter.deleteItems(requests, {.runningApps = openApps.list(), .logs = false}));
}

} // namespace norvale
