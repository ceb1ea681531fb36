#pragma once

#include <CommonUI/ModuleNotice.h>
#include <CommonUI/ScanPlaces.h>
#include <CommonUI/TrashHistoryModel.h>
#include <CommonUI/TrashRemovalStage.h>
#include <TableExport/ExportTable.h>

#include <chrono>
#include <set>

namespace norvale {

/// Finds all files of a place and moves the checked ones to the Trash.
class SampleSession {
public:
    enum class Phase { idle, scanning, loaded };
    struct File {
        std::string path;
        std::int64_t bytes = 0;
        bool operator==(const File&) const = default;
    };

    /// `pace` is how long each file takes, so that there is something to watch.
    explicit SampleSession(std::chrono::milliseconds pace);

    AccessStore access{Edition::direct};
    ScanPlaces places;
    TrashHistoryModel trash;

    mac::Observed<Phase> phase = Phase::idle;
    mac::Observed<std::vector<File>> files;
    mac::Observed<std::set<std::string>> checked;
    /// Of the running scan, 0 to 1.
    mac::Observed<std::optional<double>> progress;
    mac::Observed<TrashRemovalStage> stage;
    mac::Observed<std::optional<ModuleNoticeText>> notice;
    mac::Observed<bool> showsHistory = false;

    const std::optional<TrashRemoval>& removal() const { return removal_; }
    std::int64_t checkedBytes() const;

    void scan();
    void stopScan() { scanTask_.cancel(); }
    void toggle(const std::string& path);
    void explain();

    void askToRemove();
    void remove();
    /// What Stop and Done do.
    void endRemoval();

    void exportAs(ExportFormat format) const;

private:
    mac::Task<void> runScan();
    mac::Task<void> runRemoval();
    std::vector<File> checkedFiles() const;
    TrashRestorer restorer() const;

    std::chrono::milliseconds pace_;
    mac::TaskHandle<> scanTask_, removalTask_;
    std::optional<TrashRemoval> removal_;
};

} // namespace norvale
