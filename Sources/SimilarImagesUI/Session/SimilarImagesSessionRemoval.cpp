/*
 * Keeps the marks on photos and moves the marked ones to the Trash. Marks are stored by photo
 * number, while removed files are remembered by path and taken out of the scan's groups to get
 * those that are shown. After each change to the groups the marks are pruned, so that every group
 * keeps an unchecked photo, and then the selection is settled.
 */
#include "SimilarImagesSession.h"

#include <SafeDelete/UserFileRules.h>
#include <SimilarImagesKit/SimilarImageRemover.h>

#include <algorithm>

namespace norvale {

// The checked photos

std::size_t SimilarImagesSession::markedCount(const SimilarImageGroup& group) const {
    return std::size_t(std::ranges::count_if(group.images(), [&](const auto& image) { return isMarked(*image); }));
}

// A checked photo can always be unchecked if it is removable. An unchecked one needs another
// unchecked photo beside it: with two of three checked, the third can't be.
bool SimilarImagesSession::canMark(const SimilarImage& image, const SimilarImageGroup& group) const {
    if (!image.file.isRemovable()) return false;
    return isMarked(image) || std::ranges::any_of(group.images(), [&](const auto& other) {
               return other->number != image.number && !isMarked(*other);
           });
}

void SimilarImagesSession::setMarked(const SimilarImage& image, const SimilarImageGroup& group, bool isOn) {
    if (isOn && !canMark(image, group)) return;
    marked_.edit([&](ItemSelection& numbers) { numbers.set(image.number, isOn); });
}

void SimilarImagesSession::unmarkAll(const SimilarGroups& groups) {
    marked_.edit([&](ItemSelection& numbers) {
        for (const auto& group : groups)
            for (const auto& image : group->images())
                numbers.set(image->number, false);
    });
}

void SimilarImagesSession::selectAllButBest(const SimilarGroups& groups) {
    marked_.edit([&](ItemSelection& numbers) {
        for (const auto& group : groups) {
            // The best photo may have been checked by hand; without this the whole group would end
            // up checked.
            numbers.set(group->bestImage().number, false);
            for (const auto& image : group->allButBest())
                numbers.set(image->number, true);
        }
    });
}

SimilarGroups SimilarImagesSession::groupsToSelectIn() const {
    if (filter() == SimilarGroupKind::documents) return *visibleGroups;
    SimilarGroups photos;
    std::ranges::copy_if(*visibleGroups, std::back_inserter(photos),
                         [](const auto& group) { return group->kind() != SimilarGroupKind::documents; });
    return photos;
}

SimilarImagesSession::Marked SimilarImagesSession::markedImages() const {
    Marked result;
    if (marked_->count() == 0) return result;
    for (const auto& group : groups())
        for (const auto& image : group->images()) {
            if (!isMarked(*image)) continue;
            result.images.push_back(image);
            result.freedBytes += image->freedBytes(removesCopies);
            // One is taken off for the photo itself: three removable files make two copies. The
            // count doesn't depend on `removesCopies`, but the freed bytes above do.
            if (!image->copies.empty()) result.copies += image->removableFiles(true).size() - 1;
        }
    return result;
}

void SimilarImagesSession::pruneMarks() {
    if (marked_->count() == 0) return;
    // Starts with nothing checked and copies marks over group by group, so photos outside the
    // level's groups lose theirs.
    ItemSelection left(scan()->images.size());
    for (const auto& group : groups()) {
        if (markedCount(*group) == 0) continue;
        for (const auto& image : group->images())
            left.set(image->number, isMarked(*image));
        // If all three photos of a group are checked, the best is let go and two stay checked.
        if (markedCount(*group) == group->images().size()) left.set(group->bestImage().number, false);
    }
    marked_ = std::move(left);
}

// The removal

void SimilarImagesSession::confirmRemoval() {
    // The scan, paths, groups and choice about copies are all fixed here, so later clicks don't
    // alter a removal that has begun. Holding the scan also lets the end of the removal tell
    // whether it is still the current one.
    const auto searched = *scan_;
    if (!searched) return;
    PathSet paths;
    for (const auto& image : marked->images)
        paths.insert(image->id());
    const auto root = UserFileRoots::removalRoot(searched->root, access.homeDirectory);
    removal.start(
        DeletionServices::userFileDeleter(root, access.homeDirectory),
        [paths = std::move(paths), shown = groups(), root,
         takesCopies = removesCopies.get()](const SafeDeleter& deleter, const TrashRemovalFlow::Progress& progress) {
            return SimilarImageRemover{deleter}.remove(paths, shown, root, takesCopies, false, progress);
        },
        [this, searched](TrashRemoval removed) -> mac::Task<TrashRemoval> {
            if (*scan_ == searched) // no other search has begun meanwhile
                updateRemovedPaths(
                    [&](PathSet& gone) { gone.insert(removed.handledPaths.begin(), removed.handledPaths.end()); });
            co_return removed;
        });
}

void SimilarImagesSession::updateRemovedPaths(const std::function<void(PathSet&)>& change) {
    if (!scan()) return;
    // The selection, its place and the checked paths must be read before the change, as they
    // derive from the groups that it replaces.
    const auto selected = selectedGroup.get();
    const auto place = std::ranges::find(*visibleGroups, selected) - visibleGroups->begin();
    PathSet checked;
    for (const auto& image : marked->images)
        checked.insert(image->id());
    change(removedPaths_);
    // Each level is made afresh from the untouched scan and not from the groups shown so far, so a
    // path that was erased from the set brings its photo back.
    SimilarImageScan::Levels left;
    std::ranges::transform(scan()->groups, left.begin(),
                           [&](const SimilarGroups& groups) { return removing(groups, removedPaths_); });
    groupsByLevel_ = std::move(left);
    marked_.edit([&](ItemSelection& numbers) { // the user didn't check a copy that now stands for its picture
        for (const auto& group : groups())
            for (const auto& image : group->images())
                if (!checked.contains(image->id())) numbers.set(image->number, false);
    });
    pruneMarks();
    showFilledFilter();
    if (*selectedGroup || visibleGroups->empty()) return;
    // The group that followed the one that is gone takes its place.
    const auto next = selected ? std::min(place, std::ssize(*visibleGroups) - 1) : 0;
    selectGroup((*visibleGroups)[std::size_t(next)]->id());
}

} // namespace norvale
