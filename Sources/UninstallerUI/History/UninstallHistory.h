#pragma once

#include "AppScan.h"
#include "UninstallEnvironment.h"

#include <Tasks/Observed.h>
#include <Tasks/Task.h>
#include <UninstallerKit/RestoreReport.h>
#include <UninstallerKit/UninstallHistoryStore.h>
#include <UninstallerKit/UninstallRecorder.h>

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// What was uninstalled lately, leftovers included, and the way back. Main thread only.
class UninstallHistory {
public:
    /// The scan knows which apps there are.
    UninstallHistory(const UninstallEnvironment& environment, const AppScan& scan);
    ~UninstallHistory();

    /// Called at the end of a put back that brought something back.
    std::function<void()> onRestored = [] {};

    /// The latest first.
    const std::vector<UninstallRecord>& records() const { return records_; }
    /// The entry as it now stands; null without an id, or once it has left the history.
    const UninstallRecord* record(const std::optional<mac::Uuid>& id) const;
    /// Forgets what is no longer in the Trash, and not with the helper either.
    void prune();

    /// Ignored while another put back runs.
    void putBack(const UninstallRecord& record);
    bool isRestoring() const { return restoringID().has_value(); }
    const std::optional<mac::Uuid>& restoringID() const { return restoringID_; }
    /// How the last put back of an entry went; null if there was none.
    const RestoreReport* restoreReport(const std::optional<mac::Uuid>& id) const;
    /// The same for the latest put back of all, and a sentence about it unless nothing could return.
    const RestoreReport* lastRestoreReport() const { return restoreReport(lastRestoredID_); }
    const std::optional<std::string>& notice() const { return notice_; }

    /// Whether this removal couldn't be written down when it ended, and isn't back yet.
    bool isUnwritten(const std::optional<mac::Uuid>& id) const { return record(id) && unwritten_.contains(*id); }

    void openTrash() const;

    // For removals

    /// Notes what a removal does while it does it.
    std::shared_ptr<UninstallRecorder> begin(UninstallRecord planned) const;
    /// Puts the entry into the list, if there is one, and answers its id.
    std::optional<mac::Uuid> finish(const std::shared_ptr<UninstallRecorder>& recorder,
                                    const std::optional<UninstallRecord>& record);
    /// Ends once everything is done that was cut off when the program was killed.
    mac::TaskHandle<> caughtUp() const { return catchingUp_; }

private:
    mac::Task<> catchUp();
    void dropLostRecords();

    mac::Task<> restore(UninstallRecord record);
    mac::Task<RestoreReport> restoreFiles(const UninstallRecord& record);
    /// Whether what was written at the files' old places since then may go to the Trash: no installed app owns it.
    mac::Task<bool> mayReplaceNewer(const UninstallRecord& record, const std::vector<RestoreEntry>& entries) const;
    /// The services run again, and the apps stand again at Open at Login and in the Dock.
    mac::Task<> restoreRest(const UninstallRecord& record, RestoreReport& report) const;
    /// Takes what is back out of the list.
    void shorten(UninstallRecord record, const RestoreReport& report);

    const UninstallEnvironment& environment_;
    const AppScan& scan_;
    const UninstallHistoryStore store_;
    mac::Observed<std::vector<UninstallRecord>> records_;
    std::set<mac::Uuid> unwritten_;
    const mac::TaskHandle<> catchingUp_;
    mac::Observed<std::map<mac::Uuid, RestoreReport>> reports_; ///< by the entry's id
    mac::Observed<std::optional<mac::Uuid>> restoringID_, lastRestoredID_;
    mac::Observed<std::optional<std::string>> notice_;
};

} // namespace norvale
