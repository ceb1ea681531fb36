#include "ChromiumCleaner.h"

#include "ChromiumProfile.h"
#include "ChromiumTables.h"
#include "TraceReader.h"

#include <Files/Path.h>
#include <Text/Compare.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

// What else knows the traces that "History" holds.

/// The last one belongs to all profiles: Chrome, too, empties it with the history of any of them.
constexpr std::string_view historyFiles[] = {"Favicons",
                                             "Top Sites",
                                             "Shortcuts",
                                             "Network Action Predictor",
                                             "Visited Links",
                                             "DIPS",
                                             "../segmentation_platform/ukm_db"};
/// Chrome goes on suggesting what is in it.
constexpr std::string_view searchesFiles[] = {"Shortcuts"};
/// Chrome fills the list from them again.
constexpr std::string_view downloadsFiles[] = {"DownloadMetadata", "shared_proto_db"};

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
    case PrivacyTraceKind::history: return clearHistory(ChromiumTables::history, historyFiles);
    case PrivacyTraceKind::searches: return clearHistory(ChromiumTables::searches, searchesFiles);
    case PrivacyTraceKind::downloads: return clearHistory(ChromiumTables::downloads, downloadsFiles);
    case PrivacyTraceKind::formEntries: return clearTables("Web Data", ChromiumTables::forms);
    case PrivacyTraceKind::recentTabs: return removeTabs();
    default: return PrivacyRemovalFailure::notAllowed;
    }
}

/// The files go first. Nobody can choose an empty history: should the program be killed in between, they would stay.
PrivacyRemovalResult ChromiumCleaner::clearHistory(const DatabaseEditor::TableChooser& chooser, Names fileNames) const {
    PrivacyRemovalResult files;
    const auto tables = clearTables("History", chooser, [&] { files = removeFiles(fileNames); });
    return tables == PrivacyRemovalResult::removed ? files : tables;
}

PrivacyRemovalResult ChromiumCleaner::clearTables(const std::string& name, const DatabaseEditor::TableChooser& chooser,
                                                  const std::function<void()>& beforehand) const {
    const auto file = request(name);
    if (auto reason = deleter.skipReason(file, openBrowser()))
        return reason->kind == SkipReason::appRunning ? PrivacyRemovalFailure::appOpen
                                                      : PrivacyRemovalFailure::notAllowed;
    const auto removed = editor.edit(file.url, chooser, beforehand);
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

PrivacyRemovalResult ChromiumCleaner::removeFiles(Names names) const {
    openApps.lookAgain();
    std::vector<DeletionRequest> requests;
    for (auto name : names)
        for (auto suffix : suffixes)
            requests.push_back(request(fmt::format("{}{}", name, suffix)));
    return deleteExisting(std::move(requests));
}

PrivacyRemovalResult ChromiumCleaner::removeTabs() const {
    std::vector<DeletionRequest> requests;
    for (auto name : ChromiumProfile::tabFolders) {
        requests.push_back(request(name));
        requests.back().root = requests.back().url;
        requests.back().contentsOnly = true;
    }
    return deleteExisting(std::move(requests));
}

/// Only the browser itself holds its files back. The deleter would take any app for their owner that is named like the
/// profile's folder: "Default …".
AppsSeenOpen::List ChromiumCleaner::openBrowser() const {
    AppsSeenOpen::List apps = openApps.list();
    std::erase_if(
        apps, [&](const RunningAppInfo& app) { return !mac::equalIgnoringCase(app.bundleID.value_or(""), bundleID); });
    return apps;
}

DeletionRequest ChromiumCleaner::request(std::string_view name) const {
    constexpr std::string_view up = "../";
    const auto root = name.starts_with(up) ? mac::parent(profile) : profile;
    if (name.starts_with(up)) name.remove_prefix(up.size());
    return {.url = mac::joined(root, name), .root = root, .mode = DeletionMode::remove, .ownerBundleIDs = {bundleID}};
}

PrivacyRemovalResult ChromiumCleaner::deleteExisting(std::vector<DeletionRequest> requests) const {
    // Nobody may be told that something is gone that only couldn't be examined.
    std::erase_if(requests, [](const DeletionRequest& request) {
        return TraceReader::probe(request.url) == TraceReading::notFound();
    });
    return PrivacyRemovalResult(deleter.deleteItems(requests, {.runningApps = openBrowser(), .logs = false}));
}

} // namespace norvale
