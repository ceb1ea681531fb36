/*
 * Keeps the check marks on duplicate copies and turns them into a removal. marked_ holds the marks
 * by copy number, and the sums and lists here are worked out from it and the rows. confirmRemoval
 * hands the checked paths with their groups to the removal flow; the result comes back through
 * updateRemovedPaths, which rebuilds the marks from what is left.
 */
#include "DuplicatesSession.h"

#include <DuplicatesKit/DuplicateRemover.h>
#include <SafeDelete/UserFileRules.h>

namespace norvale {

// The checked copies

bool DuplicatesSession::canToggle(const DuplicateFileRow& copy, const DuplicateGroupRow& row) const {
    // One copy of a group has to stay unmarked: of 3 copies with 1 marked, 1 + 1 < 3 allows a
    // second, but then 2 + 1 < 3 fails. A marked copy can be cleared at any count unless it is
    // locked.
    return !copy.file.lock && (isMarked(copy) || markedCount(row) + 1 < row.files.size());
}

void DuplicatesSession::setMarked(const DuplicateFileRow& copy, bool isOn, const DuplicateGroupRow& row) {
    if (isOn && !canToggle(copy, row)) return;
    marked_.edit([&](ItemSelection& copies) { copies.set(copy.number, isOn); });
}

void DuplicatesSession::unmark(const DuplicateGroupRows& groups) {
    marked_.edit([&](ItemSelection& copies) {
        for (const auto& row : groups)
            for (const DuplicateFileRow& copy : row->files)
                copies.set(copy.number, false);
    });
}

void DuplicatesSession::selectExtras(const DuplicateGroupRows& groups) {
    // Writes false as well as true, so marks set by hand in these groups are replaced; other
    // groups keep theirs.
    marked_.edit([&](ItemSelection& copies) {
        for (const auto& row : groups)
            for (const DuplicateFileRow& copy : row->files)
                copies.set(copy.number, copy.isExtra);
    });
}

std::int64_t DuplicatesSession::bytesToFree() const {
    std::int64_t bytes = 0;
    const ItemSelection& marked = marked_;
    if (marked.count() == 0) return bytes;
    for (const auto& row : *rows)
        bytes += row->freedBytes(marked);
    return bytes;
}

std::vector<const DuplicateFileRow*> DuplicatesSession::findMarkedFiles() const {
    // The pointers lead into the rows and are valid only as long as those live.
    std::vector<const DuplicateFileRow*> copies;
    const ItemSelection& marked = marked_;
    if (marked.count() == 0) return copies;
    for (const auto& row : *rows)
        for (const DuplicateFileRow& copy : row->files)
            if (marked.contains(copy.number)) copies.push_back(&copy);
    return copies;
}

// The removal

void DuplicatesSession::confirmRemoval(bool dryRun) {
    if (!scan()) return;
    std::set<std::string> paths;
    for (const DuplicateFileRow* copy : *markedFiles)
        paths.insert(copy->file.path);
    DuplicateScan groups{.root = UserFileRoots::removalRoot(scan()->root, access.homeDirectory)};
    for (const auto& row : *rows)
        if (markedCount(*row) > 0) groups.groups.push_back(*row->group);
    removal.start(
        DeletionServices::userFileDeleter(groups.root, access.homeDirectory),
        [paths = std::move(paths), groups = std::move(groups), dryRun](const SafeDeleter& deleter,
                                                                       const TrashRemovalFlow::Progress& progress) {
            return DuplicateRemover{deleter}.remove(paths, groups, dryRun, progress);
        },
        [this](TrashRemoval removed) -> mac::Task<TrashRemoval> {
            // A dry run removes nothing, so its paths must stay in the list.
            if (!removed.dryRun)
                updateRemovedPaths(
                    [&](auto& gone) { gone.insert(removed.handledPaths.begin(), removed.handledPaths.end()); });
            co_return removed;
        });
}

/// What was refused keeps its mark: it can be tried again.
void DuplicatesSession::updateRemovedPaths(const std::function<void(std::set<std::string>&)>& change) {
    removedPaths_.edit(change);
    if (!scan()) return;
    // Built completely before it replaces marked_, so that marks of copies no longer listed are
    // dropped.
    ItemSelection marked(copyCount(found_));
    for (const DuplicateFileRow* copy : *markedFiles)
        marked.set(copy->number, true);
    marked_ = std::move(marked);
    // The removal may have emptied the filter's last group, which would leave nothing to show.
    if (!totals->contains(filter_)) setFilter({});
    if (!*selectedRow) selectFirstGroup();
}

} // namespace norvale
