/*
 * Scans anew and removes the marked traces one after the other, in the order of the scan. A source
 * with a folder and a bundle ID goes to ChromiumCleaner; the recent items are either deleted as
 * files or cleared through lists. One backup folder and one growing record of open apps serve the
 * whole run, and each trace handled adds one outcome.
 */
#include "PrivacyCleaner.h"

#include "ChromiumCleaner.h"
#include "Log.h"

#include <Files/Path.h>
#include <SectionKit/HistoryFile.h>

#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>
#include <sys/stat.h>

namespace norvale {
namespace {

void removeFolder(const std::string& folder) {
    std::error_code error;
    // The overload with an error code reports file errors there instead of throwing, which matters
    // because ~BackupFolder calls this. A folder that doesn't exist is no error.
    std::filesystem::remove_all(folder, error);
}

/// The backups of one removal lie in it.
class BackupFolder {
public:
    explicit BackupFolder(std::string path) : path_(std::move(path)) {
        std::error_code error;
        // Only the parents are made here. The folder itself comes from mkdir, so that it has mode
        // 0700, closed to other users, from its first moment.
        std::filesystem::create_directories(mac::parent(path_), error);
        ::mkdir(path_.c_str(), 0700); // without it every edit fails and says so
    }
    ~BackupFolder() { removeFolder(path_); }
    BackupFolder(const BackupFolder&) = delete;
    BackupFolder& operator=(const BackupFolder&) = delete;

private:
    std::string path_;
};

PrivacyRemovalResult removeAppLists(const PrivacyCleaner& cleaner, const AppsSeenOpen& openApps) {
    std::vector<DeletionRequest> requests;
    const std::string& home = cleaner.scanner.home;
    const auto files = SharedRecentItems::appRecentDocumentFiles(home);
    // A folder of lists that can't be read is a failure. Taken for an empty one, it would be
    // reported as removed.
    if (!files) return PrivacyRemovalFailure::notWritable;
    for (const std::string& file : *files)
        requests.push_back({.url = file, .root = SharedRecentItems::appListFolder(home), .mode = DeletionMode::remove});
    return PrivacyRemovalResult(cleaner.deleter.deleteItems(requests, {.runningApps = openApps.list(), .logs = false}));
}

PrivacyRemovalResult removeTrace(const PrivacyCleaner& cleaner, const PrivacySource& source, const PrivacyTrace& trace,
                                 AppsSeenOpen& openApps) {
    // Asked of the trace as the new scan found it, which may differ from what the user saw when
    // checking it.
    if (!source.canRemove(trace)) return PrivacyRemovalFailure::notAllowed;
    if (source.folder && source.bundleID) {
        const DatabaseEditor editor{cleaner.backupFolder, mac::parent(historyFile("backup"))};
        return ChromiumCleaner{*source.folder, *source.bundleID, cleaner.deleter, openApps, editor}.remove(trace.kind);
    }
    if (source.id != SharedRecentItems::sourceID) return PrivacyRemovalFailure::notAllowed;
    // The lists of the apps are files of their own and go through the deleter, which is told of
    // the open apps. The other kinds are left to clear().
    if (trace.kind == PrivacyTraceKind::appRecentDocuments) return removeAppLists(cleaner, openApps);
    if (!cleaner.lists->clear(trace.kind)) return PrivacyRemovalFailure::notWritable;
    return PrivacyRemovalResult::removed;
}

} // namespace

std::vector<PrivacyRemovalOutcome> PrivacyCleaner::remove(const std::set<PrivacyTraceID>& marked,
                                                          const std::vector<RunningAppInfo>& openAtFirst) const {
    // Lives until remove returns or throws, so the backups of all traces are deleted together at
    // the end.
    const BackupFolder backups(backupFolder);
    AppsSeenOpen openApps(openAtFirst, runningApps);
    std::vector<PrivacyRemovalOutcome> outcomes;
    for (const PrivacySource& source : scanner.scan(false).sources)
        for (const PrivacyTrace& trace : source.traces) {
            const PrivacyTraceID id{source.id, trace.kind};
            // Marks that match nothing in the new scan get no outcome, so the answer can be
            // shorter than the set.
            if (!marked.contains(id)) continue;
            // Looked at before each trace, because an earlier one may have taken long. An app seen
            // once stays in the list even if it has quit since.
            openApps.lookAgain();
            const auto result = removeTrace(*this, source, trace, openApps);
            Log::privacy.info(fmt::format("Remove: {} {} was={} {}", source.name, mac::caseName(trace.kind),
                                          trace.reading.logDescription(), result.logText()));
            outcomes.push_back({id, source.fullName(), result});
        }
    return outcomes;
}

void PrivacyCleaner::removeLeftoverBackups() { removeFolder(privateBackupFolder()); }

std::string PrivacyCleaner::privateBackupFolder() {
    const char* temporary = std::getenv("TMPDIR"); // /tmp is everybody's
    return temporary && *temporary ? mac::joined(mac::standardized(temporary), "PrivacyBackup") : "";
}

} // namespace norvale
