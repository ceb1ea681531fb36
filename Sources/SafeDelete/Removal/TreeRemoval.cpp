/*
 * Deletes a folder tree depth first, with an explicit stack in place of recursion. `levels_` and
 * `folders_` move together: enter goes down in both, finishFolder comes back up in both and then
 * removes the emptied folder from its parent. A result from begin or finishFolder is noted in the
 * level that is then on top, so a failure travels up and keeps the folders around it.
 */
#include "TreeRemoval.h"

#include <Files/ErrorCodes.h>

namespace norvale {
namespace {

/// Something that is already gone counts as deleted.
DeletionResult resultOf(const std::expected<void, int>& removed) {
    if (removed || removed.error() == mac::ErrorCode::noSuchFile) return DeletionResult::deleted;
    return DeletionResult::failure(removed.error());
}

} // namespace

// Only a reference to `isCancelled` is kept, so the function must outlive this object. If the
// status can't be read, `device_` stays 0 and folders on a device with another number are refused.
TreeRemoval::TreeRemoval(const mac::OpenedFolder& folder, const std::function<bool()>& isCancelled,
                         std::size_t maxDepth) :
    folders_(folder), isCancelled_(isCancelled), maxDepth_(maxDepth) {
    if (auto status = folder.status()) device_ = status->identity.device;
}

DeletionResult TreeRemoval::remove(const std::string& name) {
    auto result = begin(name);
    while (!levels_.empty()) {
        // Fetched anew in each round, since begin may grow `levels_` and finishFolder shrinks it.
        auto& level = levels_.back();
        if (result && (isLost_ || *result == SkipReason::cancelled)) return *result;
        if (result && !result->isHandled() && !level.problem) level.problem = result;
        result = level.next < level.entries.size() ? begin(level.entries[level.next++]) : finishFolder();
    }
    return *result;
}

std::optional<DeletionResult> TreeRemoval::begin(const std::string& name) {
    if (isCancelled_()) return SkipReason::cancelled;
    auto status = folders_.current().status(name);
    if (!status) return resultOf(std::unexpected(status.error()));
    // The device is compared as well, so a folder on another volume is refused even if it isn't
    // marked as a mount point.
    if (status->isMountPoint || (status->isFolder() && status->identity.device != device_))
        return SkipReason::containsMountPoint;
    if (!status->isFolder()) return resultOf(folders_.current().removeFile(name));
    // With a maxDepth of 1 the named folder is entered at size 0, and a folder inside it is
    // refused at size 1.
    if (levels_.size() >= maxDepth_)
        return DeletionResult::failure(mac::ErrorCode::nameTooLong, "folders are nested too deeply");
    return enter(name, *status);
}

std::optional<DeletionResult> TreeRemoval::enter(const std::string& name, const mac::EntryStatus& status) {
    if (auto problem = folders_.enter(name, status))
        return *problem == SkipReason::notFound ? DeletionResult::deleted : *problem;
    auto entries = folders_.current().names();
    levels_.push_back({name, entries.value_or(std::vector<std::string>())});
    // The folder has been entered and must be left again, so it gets a level even when its names
    // can't be read. With no entries, the loop goes straight to finishFolder, which passes the
    // error up.
    if (!entries) levels_.back().problem = DeletionResult::failure(entries.error());
    return std::nullopt;
}

DeletionResult TreeRemoval::finishFolder() {
    auto level = std::move(levels_.back());
    levels_.pop_back();
    if (auto problem = folders_.leave()) {
        isLost_ = true;
        return *problem;
    }
    // A folder that still holds something isn't removed; its first problem becomes the result for
    // the parent.
    if (level.problem) return *level.problem;
    return resultOf(folders_.current().removeFolder(level.name));
}

} // namespace norvale
