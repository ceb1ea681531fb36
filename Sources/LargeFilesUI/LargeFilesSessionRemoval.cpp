#include "LargeFilesSession.h"

#include <SectionKit/ProgressRelay.h>

namespace norvale {

SafeDeleter LargeFilesSession::makeDeleter(std::vector<std::string> roots) const {
    return DeletionServices::makeDeleter(DeletionScope::UserFiles{std::move(roots), access.homeDirectory});
}

void LargeFilesSession::beginRemoval() {
    if (markedFiles->empty() || removalStage().kind != RemovalStage::none) return;
    removalResult_ = std::nullopt;
    trash.setNotice(std::nullopt);
    removalStage_ = RemovalStage{RemovalStage::confirming};
}

void LargeFilesSession::confirmRemoval(bool dryRun) {
    if (!scan() || removalStage().kind != RemovalStage::confirming) return;
    removalStage_ = RemovalStage{RemovalStage::running, 0, markedFiles->size()};
    removalTask_ = mac::start(runRemoval(*markedFiles, dryRun));
}

mac::Task<> LargeFilesSession::runRemoval(std::vector<LargeFile> files, bool dryRun) {
    const auto searched = scan();
    const ProgressRelay<RemovalStage> progress([this](const RemovalStage& now) { removalStage_.setSoon(now); });
    const auto removal = co_await trash.removing(makeDeleter({searched->root}), [&](const SafeDeleter& deleter) {
        return LargeFileRemover{deleter}.remove(files, searched->root, dryRun, [&](auto done, auto total) {
            progress.report({RemovalStage::running, done, total});
        });
    });

    TrashRemoval result = trashRemoval(removal.report, removal.record);
    if (removal.record) {
        result.freedBytes = freedBytes(files, result.handledPaths);
        forget(result.handledPaths);
    }
    removalResult_ = std::move(result);
    removalStage_ = RemovalStage{RemovalStage::finished};
}

/// The rest keeps its marks: what was refused can be tried again.
void LargeFilesSession::forget(const std::set<std::string>& paths) {
    if (!scan()) return;
    scan_ = std::make_shared<const LargeFileScan>(scan()->removing(paths));
    ItemSelection marked = marked_, removed = removed_;
    for (const auto& row : *found_) {
        if (!paths.contains(row->file.path)) continue;
        marked.set(row->number, false);
        removed.set(row->number, true);
    }
    marked_ = std::move(marked);
    removed_ = std::move(removed);
    selection.edit([&](auto& selected) { std::erase_if(selected, [&](auto& path) { return paths.contains(path); }); });
    if (totals->fileCount(filter) == 0) filter = FileFilter();
}

void LargeFilesSession::closeRemoval() {
    if (removalStage().kind == RemovalStage::running)
        removalTask_.cancel();
    else
        removalStage_ = RemovalStage();
}

const TrashRecord* LargeFilesSession::putBackRecord() const {
    const auto& removal = removalResult();
    return removal && removal->record ? trash.record(removal->record->id) : nullptr;
}

} // namespace norvale
