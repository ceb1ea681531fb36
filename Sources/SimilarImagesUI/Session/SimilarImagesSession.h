#pragma once

#include "SimilarImagesExport.h"

#include <SectionKit/ItemSelection.h>
#include <SectionKit/ScanPlaces.h>
#include <SectionKit/TrashRemovalFlow.h>
#include <SimilarImagesKit/ImageThumbnailLoader.h>
#include <SimilarImagesKit/SimilarImageFinder.h>
#include <Tasks/Derived.h>

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace norvale {

/// A kind of groups, or all.
using SimilarFilter = std::optional<SimilarGroupKind>;

/// Finds photos that look alike, shows them in groups as strict as the user wants them, and moves the checked ones to
/// the Trash. One photo of each group always stays. Lives as long as the app. Main thread only.
class SimilarImagesSession {
public:
    enum class Phase { idle, scanning, loaded, failed };

    explicit SimilarImagesSession(AccessStore& access);

    AccessStore& access;
    ScanPlaces places;
    TrashHistoryModel trash;
    ImageThumbnailLoader thumbnails;

    // The search
    Phase phase() const { return phase_; }
    void startScan();
    void stopScan();
    /// Nothing while photos are still being looked for.
    const std::optional<SimilarImageProgress>& progress() const { return progress_; }
    std::optional<double> fraction() const { return progress() ? progress()->fraction() : std::nullopt; }
    /// Why the last search failed.
    const std::string& errorText() const { return errorText_; }
    /// Null unless a search ended well.
    const SimilarImageScan* scan() const { return scan_->get(); }
    void show(SimilarImageScan scan);

    // The groups
    SimilarityLevel level() const { return level_; }
    void setLevel(SimilarityLevel level);
    const SimilarFilter& filter() const { return filter_; }
    void setFilter(SimilarFilter filter);
    const std::string& searchText() const { return searchText_; }
    void setSearchText(std::string text);
    /// Those of the level. What was moved away since the search is left out.
    const SimilarGroups& groups() const { return (*groupsByLevel_)[std::size_t(level())]; }
    /// Those of the kind that is chosen, with the text that is searched for in a path.
    const mac::Derived<SimilarGroups> visibleGroups{[this] { return shownGroups(); }};
    bool hasLooserGroups() const;

    struct Totals {
        std::size_t groups = 0, extras = 0;
        std::int64_t reclaimableBytes = 0;
        std::array<std::size_t, mac::allCases<SimilarGroupKind>.size()> ofKind{};

        std::size_t count(const SimilarFilter& filter) const { return filter ? ofKind[std::size_t(*filter)] : groups; }
    };
    /// Of all groups of the level.
    const mac::Derived<Totals> totals{[this] { return totalsOf(groups()); }};

    // The selected group and photo
    const std::optional<std::string>& selectedGroupID() const { return selectedGroupID_; }
    void selectGroup(std::optional<std::string> id);
    /// Null unless it is among the visible ones.
    const mac::Derived<std::shared_ptr<const SimilarImageGroup>> selectedGroup{[this] { return findSelectedGroup(); }};
    mac::Observed<std::optional<std::string>> selectedImageID;
    void moveImageSelection(int offset);
    mac::Observed<std::optional<std::string>> quickLookPath;
    /// Shows the selected photo, or the group's best one; closes the preview when it is open.
    void toggleQuickLook();
    void quickLook(const std::string& path);

    // The checked photos
    bool isMarked(const SimilarImage& image) const { return marked_->contains(image.number); }
    std::size_t markedCount(const SimilarImageGroup& group) const;
    /// Whether a click on its box does anything: never for locked photos, nor for the last unchecked one of a group.
    bool canMark(const SimilarImage& image, const SimilarImageGroup& group) const;
    void setMarked(const SimilarImage& image, const SimilarImageGroup& group, bool isOn);
    void unmarkAll(const SimilarGroups& groups);
    void selectAllButBest(const SimilarGroups& groups);
    /// All visible ones. Documents only with their own filter: pages can look alike and say different things.
    const mac::Derived<SimilarGroups> groupsForSelectAllButBest{[this] { return groupsToSelectIn(); }};

    struct Marked {
        SimilarImageGroup::Images images;
        std::size_t copies = 0; ///< of them, that could go with them
        std::int64_t freedBytes = 0;
    };
    const mac::Derived<Marked> marked{[this] { return markedImages(); }};
    /// Whether exact copies go with the checked photos.
    mac::Observed<bool> removesCopies = true;

    // The removal
    TrashRemovalFlow removal{trash, [this] { return !marked->images.empty(); }, &quickLookPath};
    void confirmRemoval();
    mac::Observed<bool> isHistoryPresented = false;

    // The export
    /// Of the visible groups with these ids, or of all of them.
    void exportAs(ExportFormat format, const std::set<std::string>& ids = {});
    /// Only while a workbook is made.
    const std::optional<SimilarImageProgress>& exportProgress() const { return exportProgress_; }
    void cancelExport();

private:
    void reset();
    mac::Task<> search(ScanLocation place);
    void showFailure(std::string text);

    SimilarGroups shownGroups() const;
    static Totals totalsOf(const SimilarGroups& groups);
    std::shared_ptr<const SimilarImageGroup> findSelectedGroup() const;
    void selectFirstGroup();
    void selectGroupWith(const SimilarImageGroup* before);
    void showFilledFilter();

    SimilarGroups groupsToSelectIn() const;
    Marked markedImages() const;
    /// Leaves only photos of the level's groups checked, and one photo of each group unchecked.
    void pruneMarks();

    void updateRemovedPaths(const std::function<void(PathSet&)>& change);
    ExportTable tableOf(const SimilarGroups& chosen, bool hasPictures) const;
    mac::Task<> makeWorkbook(ExportTable table, SimilarGroups groups, std::string destination);

    mac::Observed<Phase> phase_ = Phase::idle;
    mac::Observed<std::optional<SimilarImageProgress>> progress_;
    mac::Observed<std::string> errorText_;
    mac::Observed<std::shared_ptr<const SimilarImageScan>> scan_;
    mac::Observed<SimilarImageScan::Levels> groupsByLevel_;
    PathSet removedPaths_; ///< since the search
    mac::Observed<SimilarityLevel> level_;
    mac::Observed<SimilarFilter> filter_;
    mac::Observed<std::string> searchText_;
    mac::Observed<std::optional<std::string>> selectedGroupID_;
    mac::Observed<ItemSelection> marked_; ///< by the photos' numbers
    mac::Observed<std::optional<SimilarImageProgress>> exportProgress_;
    mac::TaskHandle<> scanTask_, exportTask_;
};

} // namespace norvale
