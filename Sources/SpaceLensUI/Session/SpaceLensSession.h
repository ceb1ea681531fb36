#pragma once

#include "SpaceNameSearch.h"

#include <SectionKit/ScanPlaces.h>
#include <SectionKit/TrashRemovalFlow.h>
#include <SpaceLensKit/SpaceLensRemover.h>
#include <SpaceLensKit/SpaceMap.h>
#include <SpaceLensKit/SpaceMarks.h>
#include <SpaceLensKit/SpaceNavigation.h>
#include <TableExport/ExportTable.h>
#include <Tasks/Derived.h>
#include <Views/Geometry.h>

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// Measures a disk or a folder, lets the user walk through it and moves checked items to the Trash. Lives as long as
/// the app, so the screen can come and go.
class SpaceLensSession {
public:
    enum class Phase { idle, scanning, loaded, needsAccess, failed };

    explicit SpaceLensSession(AccessStore& access);

    AccessStore& access;
    ScanPlaces places;
    TrashHistoryModel trash;

    // Measuring
    Phase phase() const { return phase_; }
    /// Why the last scan failed.
    const std::string& errorText() const { return errorText_; }
    const std::optional<ScanProgress>& progress() const { return progress_; }
    void startScan() { startScan({}); }
    void stopScan();
    /// Asks for the access that was missing.
    void grantAccessAndScan();

    // The open folder. Without a map there is nothing to do in it.
    /// Null unless a place is measured.
    const SpaceMap* map() const { return map_->get(); }
    void show(std::shared_ptr<const SpaceMap> map, const std::optional<std::string>& folderToOpen = {});
    const SpaceNavigation& navigation() const { return navigation_; }
    DiskTree::Directory folder() const { return navigation_->current; }
    /// The root is called like the place.
    std::string folderName(DiskTree::Directory directory) const;
    void open(DiskTree::Directory directory);
    void goBack();
    void goForward();
    void goUp();
    bool canGoUp() const { return map() && folder() != DiskTree::root; }

    // The rows of the outline
    mac::Observed<std::set<SpaceRow>> selectedRows;
    const std::set<SpaceRow>& openRows() const { return openRows_; }
    void setOpenRows(std::set<SpaceRow> rows);
    /// How far the outline is scrolled.
    mac::Point scrollPlace;
    /// The selected item, if it is only one.
    std::optional<SpaceSelection> selection() const;
    /// Also opens the rows on the way to the item.
    void select(const std::optional<SpaceSelection>& item);
    /// Opens a folder or a group, and shows anything else in the Finder.
    void activate(const SpaceRow& row);
    std::set<std::string> paths(const std::set<SpaceRow>& rows) const;
    /// One path a line, in the order of the list.
    void copyPaths(const std::set<SpaceRow>& rows) const;
    mac::Observed<std::optional<std::string>> quickLookPath;
    /// Previews the topmost of them.
    void quickLook(const std::set<SpaceRow>& rows);

    // Checked items
    const SpaceMarks& marks() const { return marks_; }
    bool isMarked(const SpaceSelection& item) const;
    /// A locked item stays as it is.
    void setMarked(const SpaceSelection& item, bool isOn);
    void clearMarks() { marks_ = SpaceMarks(); }
    const mac::Derived<std::int64_t> markedBytes{[this] { return map() ? marks_->totalBytes(map()->tree()) : 0; }};
    /// Largest first.
    const mac::Derived<std::vector<SpaceRemovalTarget>> removalTargets{[this] { return targets(); }};

    // The removal
    TrashRemovalFlow removal{trash, [this] { return canRemove(); }, &quickLookPath};
    void confirmRemoval();
    mac::Observed<bool> isHistoryPresented = false;

    // Finding by name
    SpaceNameSearch search;
    /// Ends the search and shows the item in its folder.
    void showInList(SpaceSelection item);

    /// What the search found, while there is one; else the open folder.
    void exportAs(ExportFormat format);

private:
    /// What the outline showed before a scan: row numbers change, paths don't.
    struct OutlineMemory {
        std::string folder;
        std::vector<std::pair<SpaceRow::Kind, std::string>> openRows;
        mac::Point scrollPlace;
    };

    void startScan(std::optional<std::string> folderToOpen);
    bool ensureAccess(const ScanLocation& place);
    mac::Task<> scan(ScanLocation place, std::optional<std::string> folderToOpen);
    void returnTo(const std::string& folder);
    void clearResults();
    void navigate(const std::function<void(SpaceNavigation&)>& step);
    std::optional<OutlineMemory> rememberOutline() const;
    void restoreOutline();
    /// The paths of the topmost `count` of these, from the top.
    std::vector<std::string> orderedPaths(const std::set<SpaceRow>& rows, std::size_t count) const;
    /// Opens the row that holds an item in the list of its folder.
    void openWayTo(const SpaceSelection& item, std::set<SpaceRow>& open) const;
    mac::Task<> orderRows(SpaceRow smaller);

    std::vector<SpaceRemovalTarget> targets() const;
    bool canRemove() const;
    mac::Task<> takeOff(std::shared_ptr<const SpaceMap> shown, std::vector<SpaceSelection> items, std::int64_t bytes);
    void rescanAfterPutBack();

    mac::Observed<Phase> phase_ = Phase::idle;
    mac::Observed<std::string> errorText_;
    mac::Observed<std::optional<ScanProgress>> progress_;
    mac::Observed<std::shared_ptr<const SpaceMap>> map_;
    mac::Observed<SpaceNavigation> navigation_;
    mac::Observed<std::set<SpaceRow>> openRows_;
    mac::Observed<SpaceMarks> marks_;
    std::optional<OutlineMemory> outlineMemory_;
    mac::TaskHandle<> scanTask_;
};

} // namespace norvale
