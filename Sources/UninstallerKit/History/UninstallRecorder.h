#pragma once

#include "UninstallHistoryStore.h"
#include "UninstallServiceStopper.h"

#include <SafeDelete/RemovalFile.h>
#include <Tasks/Task.h>

#include <string>
#include <vector>

namespace norvale {

/// Writes down what an uninstall does, or a removal of leftovers, while it does it. After a kill, the next start finds
/// there what has gone, and which services were stopped. One step at a time, on any thread.
class UninstallRecorder {
public:
    /// `planned` is the entry as it will be if everything goes.
    UninstallRecorder(UninstallHistoryStore history, UninstallRecord planned);
    /// Without an entry, nothing is left of it.
    ~UninstallRecorder();

    const mac::Uuid& id() const { return planned_.id; }

    /// Stops the services. They are started again if the program is killed and their app is still there.
    mac::Task<std::vector<ServiceStopOutcome>> stop(std::vector<LaunchdService> services,
                                                    const UninstallServiceStopper& stopper);
    /// What leaves the list "Open at Login" with its app.
    void noteOpenAtLogin(const std::vector<std::string>& paths);
    std::vector<LeavingItem> noteLeaving(const std::vector<DeletionRequest>& requests);
    void noteOutcome(const DeletionOutcome& outcome) { file_->noteOutcome(outcome); }

    /// Puts the entry into the history, under this id, and answers that.
    std::vector<UninstallRecord> finish(UninstallRecord record);
    /// See RemovalFile.
    bool isWrittenDown() const { return file_->isWrittenDown(); }

    /// Finishes what was killed (see RemovalFile::left): what has gone gets its entry in the history, and the services
    /// of apps that are still there are started again.
    static mac::Task<> finishKilled(std::vector<RemovalFile::Pointer> files, UninstallHistoryStore history,
                                    UninstallServiceStopper stopper);

private:
    void noteServices(std::vector<LaunchdService> services);

    const UninstallHistoryStore history_;
    const RemovalFile::Pointer file_;
    UninstallRecord planned_;
    bool isFinished_ = false;
};

} // namespace norvale
