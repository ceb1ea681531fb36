#pragma once

#include "DuplicateGroupRow.h"

#include <DuplicatesKit/DuplicateFinder.h>
#include <SectionKit/MinimumSize.h>
#include <SectionKit/ScanPlaces.h>
#include <SectionKit/TrashRemovalFlow.h>
#include <TableExport/ExportTable.h>
#include <Tasks/Derived.h>
#include <Views/TableColumns.h>

#include <map>
#include <set>

namespace norvale {

/// What the groups are narrowed to: a kind of files, or nothing for all.
using DuplicateFilter = std::optional<LargeFileKind>;

/// The Duplicates section: searches a place for exact copies, shows them in groups, and moves the checked ones to the
/// Trash. Lives as long as the app. Main thread only.
class DuplicatesSession {
public:
    enum class Phase { idle, scanning, loaded, failed };

    explicit DuplicatesSession(AccessStore& access);

    AccessStore& access;
    ScanPlaces places;
    TrashHistoryModel trash;

    // The search
    Phase phase() const { return phase_; }
    /// Searches anew, also while a search runs, and forgets what was found and checked.
    void startScan();
    void stopScan();
    /// Shows what a search found.
    void finishScan(std::shared_ptr<const DuplicateScan> scan, DuplicateGroupRows found);
    const DuplicateProgress& progress() const { return progress_; }
    /// Why the last search failed.
    const std::string& errorText() const { return errorText_; }
    /// What the last search found. Null when there is nothing.
    const std::shared_ptr<const DuplicateScan>& scan() const { return scan_; }
    const MinimumSize& minimumSize() const { return minimumSize_; }
    /// Searches again unless nothing was searched yet.
    void setMinimumSize(std::int64_t bytes);

    // The groups
    /// All of them, without what was removed since the search.
    const mac::Derived<DuplicateGroupRows> rows{[this] { return rowsLeft(); }};
    struct Total {
        std::size_t groups = 0;
        std::int64_t bytes = 0; ///< to free
    };
    /// What each filter holds, whatever is searched for.
    const mac::Derived<std::map<DuplicateFilter, Total>> totals{[this] { return filterTotals(); }};
    const DuplicateFilter& filter() const { return filter_; }
    void setFilter(DuplicateFilter filter);
    const std::string& searchText() const { return searchText_; }
    void setSearchText(std::string text);
    mac::Observed<mac::SortOrder> sortOrder = mac::SortOrder{{"canFree", false}};
    /// Those that the filter and the search leave, sorted.
    const mac::Derived<DuplicateGroupRows> visibleRows{[this] { return shownRows(); }};

    const std::optional<std::string>& selectedGroupID() const { return selectedGroupID_; }
    void selectGroup(std::optional<std::string> id);
    /// Null when no visible group is selected.
    const mac::Derived<std::shared_ptr<const DuplicateGroupRow>> selectedRow{[this] { return findSelectedRow(); }};
    /// Paths of copies in the selected group.
    mac::Observed<std::set<std::string>> selectedFiles;

    /// The previewed file.
    mac::Observed<std::optional<std::string>> quickLookURL;
    /// Previews the first of the paths, if there is one.
    void quickLook(const std::set<std::string>& paths);
    void exportAs(ExportFormat format) const;

    // The checked copies
    bool isMarked(const DuplicateFileRow& copy) const { return marked_->contains(copy.number); }
    /// A locked copy can't be checked, and neither can the last one of its group.
    bool canToggle(const DuplicateFileRow& copy, const DuplicateGroupRow& row) const;
    void setMarked(const DuplicateFileRow& copy, bool isOn, const DuplicateGroupRow& row);
    void unmark(const DuplicateGroupRows& groups);
    /// Checks all copies of these groups but the best one to keep.
    void selectExtras(const DuplicateGroupRows& groups);
    std::size_t markedCount() const { return marked_->count(); }
    std::size_t markedCount(const DuplicateGroupRow& row) const { return row.countIn(marked_); }
    const mac::Derived<std::int64_t> markedBytes{[this] { return bytesToFree(); }};
    /// They belong to `rows`.
    const mac::Derived<std::vector<const DuplicateFileRow*>> markedFiles{[this] { return findMarkedFiles(); }};

    // The removal
    TrashRemovalFlow removal{trash, [this] { return markedCount() > 0; }, &quickLookURL};
    void confirmRemoval(bool dryRun = false);
    mac::Observed<bool> isHistoryPresented = false;

private:
    mac::Task<> search(ScanLocation place);
    void reset();
    void showFailure(std::string text);
    void selectFirstGroup();
    /// After copies went or came back.
    void updateRemovedPaths(const std::function<void(std::set<std::string>&)>& change);

    DuplicateGroupRows rowsLeft() const;
    std::map<DuplicateFilter, Total> filterTotals() const;
    DuplicateGroupRows shownRows() const;
    std::shared_ptr<const DuplicateGroupRow> findSelectedRow() const;
    std::int64_t bytesToFree() const;
    std::vector<const DuplicateFileRow*> findMarkedFiles() const;

    mac::Observed<Phase> phase_ = Phase::idle;
    mac::Observed<DuplicateProgress> progress_;
    mac::Observed<std::string> errorText_;
    MinimumSize minimumSize_;
    mac::Observed<std::shared_ptr<const DuplicateScan>> scan_;
    mac::Observed<DuplicateGroupRows> found_;
    mac::Observed<std::set<std::string>> removedPaths_; ///< since the search, and not put back
    mac::Observed<DuplicateFilter> filter_;
    mac::Observed<std::string> searchText_;
    mac::Observed<std::optional<std::string>> selectedGroupID_;
    mac::Observed<ItemSelection> marked_;
    mac::TaskHandle<> task_;
};

} // namespace norvale
