/*
 * Hands the checked files to the removal flow and then takes what was handled out of the results.
 * confirmRemoval gives the flow a deleter, the job itself and a closing step, which passes the
 * handled paths to forget when there is a record. forget updates the scan, the marks and the
 * selection in place, so no new search is needed.
 */
#include "LargeFilesSession.h"

#include <SafeDelete/UserFileRules.h>

namespace norvale {

void LargeFilesSession::confirmRemoval(bool dryRun) {
    if (!scan()) return;
    const auto root = UserFileRoots::removalRoot(scan()->root, access.homeDirectory);
    // The job captures the files and the root by value, so marks that change later don't alter
    // what it removes.
    removal.start(
        DeletionServices::userFileDeleter(root, access.homeDirectory),
        [files = *markedFiles, root, dryRun](const SafeDeleter& deleter, const TrashRemovalFlow::Progress& progress) {
            const auto removed = LargeFileRemover{deleter}.remove(files, root, dryRun, [&](auto done, auto total) {
                progress({std::int64_t(done), std::int64_t(total)});
            });
            TrashRemoval result = trashRemoval(removed.report, removed.record);
            if (removed.record) result.freedBytes = freedBytes(files, result.handledPaths);
            return result;
        },
        [this](TrashRemoval removed) -> mac::Task<TrashRemoval> {
            if (removed.record) forget(removed.handledPaths);
            co_return removed;
        });
}

/// The rest keeps its marks: what was refused can be tried again.
void LargeFilesSession::forget(const std::set<std::string>& paths) {
    if (!scan()) return;
    scan_ = std::make_shared<const LargeFileScan>(scan()->removing(paths));
    // Edited as copies, so that each observed set is assigned once and not for every row.
    ItemSelection marked = marked_, removed = removed_;
    for (const auto& row : *found_) {
        if (!paths.contains(row->file.path)) continue;
        marked.set(row->number, false);
        removed.set(row->number, true);
    }
    marked_ = std::move(marked);
    removed_ = std::move(removed);
    selection.edit([&](auto& selected) { std::erase_if(selected, [&](auto& path) { return paths.contains(path); }); });
    // Comes last, since the totals must count what is left; a filter without files would show an
    // empty list.
    if (totals->fileCount(filter) == 0) filter = FileFilter();
}

} // namespace norvale
