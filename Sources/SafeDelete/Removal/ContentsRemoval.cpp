/*
 * Empties a folder with a stack of its own instead of recursion. The names in a folder are read
 * when it is entered, then judged and removed one by one; a folder that is to stay is entered, and
 * left when its names are used up. The levels, the open folders and both paths must move together,
 * but the first folder is a level without being entered on the folder stack. Entries that fail are
 * counted and the walk goes on; it ends early on cancellation, when the first listing fails or
 * when leaving a finished folder fails.
 */
#include "ContentsRemoval.h"

#include "CheckedItem.h"
#include "EntryRemoval.h"

#include <Files/Path.h>

#include <fmt/format.h>

namespace norvale {

// `realRoot_` takes the argument, so `realPath_` copies from the member, which must stay declared
// before it.
ContentsRemoval::ContentsRemoval(const SafeDeleter& deleter, const DeletionRequest& request,
                                 const std::vector<std::string>& mounts, const mac::OpenedFolder& folder,
                                 std::string realPath) :
    deleter_(deleter),
    request_(request),
    mounts_(mounts),
    realRoot_(std::move(realPath)),
    folders_(folder),
    path_(standardizedPath(request.url)),
    realPath_(realRoot_) {}

DeletionResult ContentsRemoval::run() {
    auto entries = folders_.current().names();
    if (!entries) return DeletionResult::failure(entries.error());
    levels_.push_back({std::move(*entries)});
    while (!levels_.empty()) {
        auto& level = levels_.back();
        if (level.next == level.entries.size()) {
            if (auto problem = leave()) return *problem;
            continue;
        }
        if (deleter_.isCancelled()) return SkipReason::cancelled;
        // Copied, and `next` moved on, before the entry is handled: entering a folder adds a
        // level, which may leave the reference `level` dangling.
        auto name = level.entries[level.next++];
        auto result = handle(name);
        if (result == SkipReason::cancelled) return *result;
        if (result) count(name, *result);
    }
    return summary();
}

std::optional<DeletionResult> ContentsRemoval::handle(const std::string& name) {
    auto path = mac::joined(path_, name), realPath = mac::joined(realPath_, name);
    // The path as requested and the real one can differ where a link was followed, so each is held
    // against the rules.
    if (deleter_.scope.isProtected(path, deleter_.extraTrees)) return SkipReason::protectedPath;
    auto status = folders_.current().status(name);
    if (!status) return notOpened(status.error());
    if (deleter_.scope.protectsRealItem(realPath, realRoot_, deleter_.extraTrees)) return SkipReason::symlinkedPath;
    if (status->isMountPoint || SafeDeleter::containsMountPoint(realPath, mounts_))
        return SkipReason::containsMountPoint;
    if (deleter_.keepsFolders && status->isFolder()) return enter(name, *status);
    return removeEntry(deleter_, {folders_.current(), name, realPath}, request_.mode).result;
}

std::optional<DeletionResult> ContentsRemoval::enter(const std::string& name, const mac::EntryStatus& status) {
    if (auto problem = folders_.enter(name, status)) return problem;
    auto entries = folders_.current().names();
    if (!entries) {
        // Only the folder stack has gone down so far; the levels and paths are still those of the
        // parent.
        auto problem = folders_.leave();
        return problem ? problem : DeletionResult::failure(entries.error());
    }
    levels_.push_back({std::move(*entries)});
    path_ = mac::joined(path_, name);
    realPath_ = mac::joined(realPath_, name);
    return std::nullopt;
}

std::optional<DeletionResult> ContentsRemoval::leave() {
    levels_.pop_back();
    // The first folder was never entered on the stack, so there is nothing to go back to and the
    // loop in run ends.
    if (levels_.empty()) return std::nullopt;
    path_ = mac::parent(path_);
    realPath_ = mac::parent(realPath_);
    return folders_.leave();
}

void ContentsRemoval::count(const std::string& name, const DeletionResult& result) {
    ++handled_;
    bool isGone = result.isHandled() || result == SkipReason::notFound; // others remove files at the same time
    if (isGone) return;
    ++failures_;
    // The journal line is for this entry alone, so the byte count of the whole request is dropped.
    // Dry runs never get this far.
    DeletionRequest entry = request_;
    entry.url = mac::joined(path_, name);
    entry.contentsOnly = false;
    entry.expectedBytes = 0;
    deleter_.writeOutcome({entry, result, std::nullopt}, false);
}

DeletionResult ContentsRemoval::summary() const {
    // One entry that stays makes the whole request a failure: with 2 of 10, eight may be gone
    // already.
    if (failures_ > 0)
        return DeletionResult::failure(0,
                                       fmt::format("{} of {} items inside could not be removed", failures_, handled_));
    return request_.mode == DeletionMode::trash ? DeletionResult::trashed : DeletionResult::deleted;
}

} // namespace norvale
