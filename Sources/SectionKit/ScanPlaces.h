#pragma once

#include <AccessKit/AccessStore.h>
#include <CoreKit/Log.h>
#include <FileScanKit/ScanLocations.h>
#include <Services/FolderBookmark.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Where a section searches the user's files: the home folder, a volume, or a folder of the user's choice. The list
/// follows the volumes that come and go. Each such section keeps one as long as the app runs. Main thread only.
class ScanPlaces {
public:
    enum class Change {
        selected,     ///< the user picked a listed place
        folderChosen, ///< the user picked a folder in the panel
        lost,         ///< the selected volume is gone, the first place is selected
    };

    enum class Kind {
        userFiles, ///< home comes first, and the user is asked for access to a volume when choosing it
        wholeDisks ///< the startup disk comes first, and the section asks for access when it measures
    };

    /// `panelMessage` says in the panel what the folder will be searched for.
    ScanPlaces(AccessStore& access, std::string panelMessage, LogChannel log, Kind kind = Kind::userFiles);
    ~ScanPlaces() { looking_.cancel(); }

    std::function<void(Change)> onChange = [](Change) {};

    /// Fills the list and selects the first place, the first time. Call it when the section's screen appears.
    void start();

    const std::vector<ScanLocation>& locations() const { return locations_; }
    /// Null before the start.
    const ScanLocation* selected() const;
    bool needsHomeAccess() const;

    /// May ask the user for access first; nothing changes when that is refused.
    void select(ScanLocation place);
    void chooseFolder();
    /// Looks for volumes anew, which also happens by itself.
    void refresh();

private:
    std::vector<ScanLocation> buildLocations() const;
    mac::Task<> leaveOutBackups();

    AccessStore& access_;
    const std::string panelMessage_;
    const LogChannel log_;
    const Kind kind_;
    mac::Observed<std::vector<ScanLocation>> locations_;
    std::set<std::string> backupDisks_; ///< Time Machine's, which are left out
    mac::TaskHandle<> looking_;
    mac::Observed<std::optional<std::string>> selectedID_;
    std::optional<std::string> chosenFolder_;
    mac::FolderAccess chosenFolderAccess_;
    std::shared_ptr<void> volumeObserver_;
};

} // namespace norvale
