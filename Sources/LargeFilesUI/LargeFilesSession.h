#pragma once

#include "FileFilter.h"
#include "LargeFileRow.h"

#include <LargeFilesKit/LargeFileRemover.h>
#include <SectionKit/ItemSelection.h>
#include <SectionKit/MinimumSize.h>
#include <SectionKit/ScanPlaces.h>
#include <SectionKit/TrashRemovalFlow.h>
#include <TableExport/ExportTable.h>
#include <Tasks/Derived.h>
#include <Views/TableColumns.h>

#include <set>

namespace norvale {

/// The Big & Forgotten section: searches a place for large files, lists them, and moves the checked ones to the Trash.
/// Lives as long as the app. Main thread only.
class LargeFilesSession {
public:
    enum class Phase { idle, scanning, loaded, failed };

    explicit LargeFilesSession(AccessStore& access);

    AccessStore& access;
    ScanPlaces places;
    TrashHistoryModel trash;

    // The search
    Phase phase() const { return phase_; }
    /// Searches anew, also while a search runs. `marked` and `selection` are emptied, the filter stays if it can.
    void startScan();
    /// Forgets the results, too.
    void stopScan();
    struct Progress {
        std::int64_t files = 0, found = 0;
        bool operator==(const Progress&) const = default;
    };
    const Progress& progress() const { return progress_; }
    /// Why the last search failed.
    const std::string& errorText() const { return errorText_; }
    /// Of the last search, without what was removed since. Null when there is none.
    const std::shared_ptr<const LargeFileScan>& scan() const { return scan_; }
    /// What a search does at its end. `found` are the rows of the files.
    void show(LargeFileScan scan, LargeFileRows found);
    const MinimumSize& minimumSize() const { return minimumSize_; }
    /// Remembers it, and searches again unless nothing was searched yet.
    void setMinimumSize(std::int64_t bytes);

    // The list
    mac::Observed<FileFilter> filter;
    mac::Observed<std::string> searchText;
    mac::Observed<mac::SortOrder> sortOrder = mac::SortOrder{{"size", false}};
    mac::Observed<std::set<std::string>> selection; ///< paths
    const mac::Derived<LargeFileRows> rows{[this] { return shownRows(); }};
    /// What each filter holds, whatever is searched for.
    const mac::Derived<FilterTotals> totals{[this] { return filterTotals(); }};

    /// The previewed file.
    mac::Observed<std::optional<std::string>> quickLookURL;
    /// Previews the first of the paths, if there is one.
    void quickLook(const std::set<std::string>& paths);
    /// Only the files at these paths, or all that are shown.
    void exportAs(ExportFormat format, const std::set<std::string>& paths = {}) const;

    // The checked files. A locked one can't be checked.
    bool isMarked(ItemNumber file) const { return marked_->contains(file); }
    void setMarked(ItemNumber file, bool isOn);
    void setMarked(const std::set<std::string>& paths, bool isOn);
    void unmarkAll();
    const mac::Derived<std::vector<LargeFile>> markedFiles{[this] { return filesOf(*marked_); }};
    const mac::Derived<std::int64_t> markedBytes{[this] { return LargeFileScan::allocatedTotal(markedFiles); }};

    // The removal
    TrashRemovalFlow removal{trash, [this] { return !markedFiles->empty() && phase() == Phase::loaded; },
                             &quickLookURL};
    void confirmRemoval(bool dryRun = false);
    mac::Observed<bool> isHistoryPresented = false;

private:
    mac::Task<> search(ScanLocation place);
    void showFailure(std::string text);
    void forget(const std::set<std::string>& paths);

    LargeFileRows shownRows() const;
    FilterTotals filterTotals() const;
    std::vector<LargeFile> filesOf(const ItemSelection& numbers) const;

    mac::Observed<Phase> phase_ = Phase::idle;
    mac::Observed<Progress> progress_;
    mac::Observed<std::string> errorText_;
    mac::Observed<std::shared_ptr<const LargeFileScan>> scan_;
    mac::Observed<LargeFileRows> found_; ///< a row for each file that the search found
    AgeBuckets ages_{mac::now()};        ///< as seen from that search: results may stay open overnight
    MinimumSize minimumSize_;
    mac::Observed<ItemSelection> marked_, removed_;
    mac::TaskHandle<> task_;
};

} // namespace norvale
