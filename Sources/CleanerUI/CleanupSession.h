#pragma once

#include "CleanTexts.h"
#include "CleanupFindings.h"
#include "ReviewOwner.h"
#include "SelectionPreset.h"

#include <AccessKit/AccessStore.h>
#include <CleanupEngine/SystemCleaner.h>
#include <SectionKit/RunningWork.h>
#include <TableExport/ExportTable.h>
#include <Tasks/Observed.h>

namespace norvale {

/// The Cleanup section: what it shows, and the two flows behind it, the scan and the clean. One lives as long as the
/// app; one flow runs at a time. Main thread only.
class CleanupSession final : public RunningWork {
public:
    enum class Phase {
        idle,
        scanning,
        results, ///< what was found, by category
        review,  ///< one category, by owner
        cleaning,
        done,
        failed, ///< the scan
    };

    /// The App Store edition has no `systemCleaner`.
    explicit CleanupSession(AccessStore& access, SystemCleaner* systemCleaner = nullptr);

    AccessStore& access;
    SystemCleaner* const systemCleaner;

    Phase phase() const { return phase_; }

    // The scan
    void startScan();
    /// The title of the rule whose turn it is.
    const std::string& scanningGroup() const { return scanningGroup_; }
    /// Why the last scan failed.
    const std::string& errorText() const { return errorText_; }
    /// Of the last scan, without what was cleaned since. Never null.
    const std::shared_ptr<const CleanupFindings>& findings() const { return findings_; }
    /// Whether something wasn't scanned for that reason.
    bool isMissing(GroupStatus::Kind access) const;

    /// The helper is switched on but doesn't answer.
    bool isHelperNotStarted() const { return systemCleaner && systemCleaner->isHelperNotStarted(); }
    void installHelper() const {
        if (systemCleaner) systemCleaner->installHelper();
    }

    // The selection. These answer fast enough for every redraw, also for lists of tens of thousands.
    const ItemSelection& selection() const { return selection_; }
    std::int64_t selectedBytes(const ItemList& items) const { return findings()->freedBytes(items, selection()); }
    std::int64_t selectedTotalBytes() const { return selectedBytes(findings()->allItems()); }
    /// Rules whose selected items can't be missed without a loss.
    std::vector<std::string> criticalSelectionTitles() const;
    /// Whether some of what is selected lies in the Trash.
    bool selectsTrash() const;
    /// Selects all items, or none when all were selected.
    void toggle(const ItemList& items);

    // The review
    /// The first category without an id, or when there is none of that id.
    void openReview(const std::string& categoryID = {});
    /// Also selects the category's safe items, and nothing else: a clean from the review removes only what it shows.
    void selectReviewCategory(const std::string& categoryID);
    void leaveReview();
    const std::string& reviewCategoryID() const { return reviewCategoryID_; }
    const std::vector<ReviewOwner>& reviewOwners() const { return reviewOwners_; }
    mac::Observed<std::optional<std::string>> reviewOwnerID;
    /// Instead of by size.
    mac::Observed<bool> reviewSortByName = false;

    void applyPreset(SelectionPreset preset, const ReviewOwner& owner);
    void applyCategoryPreset(SelectionPreset preset);
    bool ownerMatches(SelectionPreset preset, const ReviewOwner& owner) const;
    bool categoryMatches(SelectionPreset preset) const;
    /// Selects the owner's safe items; when they all were, clears the whole owner.
    void toggleOwner(const ReviewOwner& owner);

    void exportReview(ExportFormat format) const;

    // The clean
    /// Removes what is selected. Ask the user first.
    void clean();
    double cleanProgress() const { return cleanProgress_; }
    /// How the last clean went, until the next scan.
    const std::optional<CleanReport>& report() const { return report_; }
    void closeDone();
    /// The review shows how its clean went: a line, and a notice if something was left.
    bool showsCleanSummary() const { return showsCleanSummary_; }
    mac::Observed<bool> showsCleanNotice = false;

    /// Stops the scan or the clean, which then ends in its own way.
    void cancel();
    bool mustFinish() const override { return phase_ == Phase::cleaning; }
    void stopEarly() override { cancel(); }

private:
    mac::Task<> scan();
    mac::Task<> runClean(bool returnsToReview);
    void returnToReview();

    bool isBusy() const { return !task_.isFinished(); }
    void reset();
    void logReviewOwners() const;
    void logOwnerSelection(const ReviewOwner& owner, std::string_view change) const;

    mac::Observed<Phase> phase_ = Phase::idle;
    mac::Observed<std::string> scanningGroup_, errorText_;
    mac::Observed<std::shared_ptr<const CleanupFindings>> findings_ = std::make_shared<const CleanupFindings>();
    mac::Observed<ItemSelection> selection_;
    mac::Observed<std::string> reviewCategoryID_;
    mac::Observed<std::vector<ReviewOwner>> reviewOwners_;
    mac::Observed<double> cleanProgress_ = 0;
    mac::Observed<std::optional<CleanReport>> report_;
    mac::Observed<bool> showsCleanSummary_ = false;
    mac::TaskHandle<> task_;
};

} // namespace norvale
