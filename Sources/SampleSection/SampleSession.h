#pragma once

#include "SampleFindings.h"

#include <SectionKit/ScanPlaces.h>
#include <SectionKit/TrashRemovalFlow.h>
#include <TableExport/ExportTable.h>
#include <Tasks/Derived.h>
#include <Views/TableColumns.h>

#include <set>

namespace norvale {

/// Finds all files of a place, shows them, and moves the checked ones to the Trash.
///
/// What only the session writes is private, with a getter; what controls write is a public `Observed`. What is shown of
/// many files is worked out once a change, in a `Derived`.
class SampleSession {
public:
    enum class Phase { idle, scanning, loaded, failed };

    explicit SampleSession(AccessStore& access);

    AccessStore& access;
    ScanPlaces places;
    TrashHistoryModel trash;

    // The search
    Phase phase() const { return phase_; }
    void startScan();
    void stopScan();
    std::int64_t filesSeen() const { return filesSeen_; }
    /// Why the last search failed.
    const std::string& errorText() const { return errorText_; }
    /// Of the last search. Never null.
    const SampleFindings& findings() const { return *findings_.get(); }

    // The list
    mac::Observed<std::string> searchText;
    mac::Observed<mac::SortOrder> sortOrder = mac::SortOrder{{"size", false}};
    mac::Observed<std::set<std::string>> selection;
    const mac::Derived<std::vector<SampleFile>> rows{[this] { return shownFiles(); }};

    // The checked files
    bool isMarked(ItemNumber file) const { return marked_->contains(file); }
    void setMarked(ItemNumber file, bool isOn);
    void unmarkAll();
    const mac::Derived<std::vector<SampleFile>> markedFiles{[this] { return filesOf(*marked_); }};

    // The removal
    TrashRemovalFlow removal{trash, [this] { return !markedFiles->empty(); }};
    void confirmRemoval();
    mac::Observed<bool> isHistoryPresented = false;

    void exportAs(ExportFormat format) const;

private:
    mac::Task<> scan(ScanLocation place);
    void show(SampleFindings found);
    void showFailure(std::string text);
    /// Takes files off the list, or shows them again.
    void setRemoved(const std::vector<std::string>& paths, bool isRemoved);

    std::vector<SampleFile> shownFiles() const;
    std::vector<SampleFile> filesOf(const ItemSelection& numbers) const;

    mac::Observed<Phase> phase_ = Phase::idle;
    mac::Observed<std::int64_t> filesSeen_ = 0;
    mac::Observed<std::string> errorText_;
    mac::Observed<std::shared_ptr<const SampleFindings>> findings_ = std::make_shared<const SampleFindings>();
    mac::Observed<ItemSelection> marked_, removed_;
    mac::TaskHandle<> scanTask_;
};

std::int64_t totalBytes(const std::vector<SampleFile>& files);

} // namespace norvale
