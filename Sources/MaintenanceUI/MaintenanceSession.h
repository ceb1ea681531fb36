#pragma once

#include "MaintenanceRecords.h"

#include <CommonUI/ModuleNotice.h>
#include <MaintenanceKit/MaintenanceHelper.h>
#include <MaintenanceKit/SpotlightVolume.h>
#include <Tasks/Observed.h>

#include <map>
#include <vector>

namespace norvale {

/// The state of the Maintenance section. Runs one task at a time: in the app, or through the helper. Quitting the app
/// doesn't wait for it, and a run that goes on then leaves no record.
class MaintenanceSession {
public:
    explicit MaintenanceSession(MaintenanceHelper& helper);

    MaintenanceHelper& helper;

    struct Running {
        MaintenanceTask task;
        mac::Date startedAt;
        bool operator==(const Running&) const = default;
    };
    const std::optional<Running>& running() const { return running_; }
    /// Of the last run since launch.
    const MaintenanceReport* report(MaintenanceTask task) const;
    /// Of the last run ever.
    const MaintenanceRecords::Record* record(MaintenanceTask task) const { return records_->find(task); }

    std::vector<MaintenanceTask> visibleTasks() const;
    /// Does nothing while another task runs, or without the helper when the task needs it.
    void run(MaintenanceTask task, std::optional<std::string> volumePath = {});

    /// A run that waits for the user to confirm it.
    mac::Observed<std::optional<MaintenanceRequest>> pendingRequest;
    /// Tells of the last run if it failed.
    mac::Observed<std::optional<ModuleNoticeText>> failureNotice;

    const std::vector<SpotlightVolume>& spotlightVolumes() const { return spotlightVolumes_; }
    /// The local snapshots of the startup disk, oldest first.
    const std::vector<mac::Date>& snapshotDates() const { return snapshotDates_; }
    /// Asks the system for both anew.
    mac::Task<> reload();

private:
    mac::Task<> perform(MaintenanceRequest request);
    void finish(MaintenanceTask task, MaintenanceReport report);

    mac::Observed<std::optional<Running>> running_;
    mac::Observed<std::map<MaintenanceTask, MaintenanceReport>> reports_;
    mac::Observed<MaintenanceRecords> records_;
    mac::Observed<std::vector<SpotlightVolume>> spotlightVolumes_;
    mac::Observed<std::vector<mac::Date>> snapshotDates_;
};

} // namespace norvale
