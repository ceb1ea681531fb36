#include "EntryRemoval.h"

#include "CheckedItem.h"
#include "Log.h"
#include "TreeRemoval.h"
#include "UserTrash.h"

#include <Files/ErrorCodes.h>
#include <Files/HeldFolder.h>
#include <Files/Path.h>
#include <Files/Trash.h>

#include <fmt/format.h>

namespace norvale {
namespace {

constexpr std::size_t maxDepthInTrash = 64;

DeletionResult removeForGood(const SafeDeleter& deleter, const mac::OpenedFolder& folder, const std::string& name) {
    auto maxDepth = deleter.scope.get<DeletionScope::UserTrash>() ? maxDepthInTrash : TreeRemoval::anyDepth;
    return TreeRemoval(folder, deleter.isCancelled, maxDepth).remove(name);
}

bool isFolderInTrash(const mac::OpenedItem& item) {
    if (mac::lastComponent(mac::parent(item.path)) != ".Trash") return false;
    if (item.held) return mac::plainFileStatus(*item.held).value_or(mac::FileStatus()).isFolder();
    const auto status = item.folder.status(item.name);
    return status && status->isFolder();
}

/// Whether it has its own name again, and not one that tells it from what has taken that since.
bool giveNameBack(const mac::OpenedItem& item, const std::string& hidden) {
    const auto name = mac::showAgain(item, hidden);
    if (!name) Log::deletion.error(fmt::format("What is left of {} stays in its folder as {}", item.path, hidden));
    return name == item.name;
}

/// Somebody may put the folder back in the middle of it. So it is hidden in one step first: who puts it back gets all
/// of it, or finds nothing.
DeletionResult removeHidden(const SafeDeleter& deleter, const mac::OpenedItem& item) {
    const auto hold = mac::HeldFolder::hold(item.folder, item.name);
    if (hold == std::unexpected(mac::ErrorCode::wouldBlock)) return SkipReason::changedSinceScan;
    const auto hiddenName = UserTrash::nameWhileDeleted(item.name);
    const auto hidden = mac::hide(item, hiddenName);
    if (!hidden && !item.liesIn(item.folder, item.name)) return SkipReason::changedSinceScan;
    if (!hidden) return removeForGood(deleter, item.folder, item.name);

    const auto result = removeForGood(deleter, item.folder, hiddenName);
    if (result.isHandled() || giveNameBack(item, hiddenName) || result == SkipReason::cancelled) return result;
    return SkipReason::changedSinceScan; // nobody should go on with what has the name now
}

} // namespace

RemovedEntry removeEntry(const SafeDeleter& deleter, const mac::OpenedItem& item, DeletionMode mode) {
    if (mode == DeletionMode::remove)
        return {isFolderInTrash(item) ? removeHidden(deleter, item) : removeForGood(deleter, item.folder, item.name)};
    auto trashed = deleter.trash(item);
    if (trashed) return {DeletionResult::trashed, *trashed};
    if (auto now = item.folder.status(item.name); !now) return {notOpened(now.error()), std::nullopt};
    if (!item.liesIn(item.folder, item.name)) return {SkipReason::changedSinceScan, std::nullopt};
    return {DeletionResult::failure(trashed.error()), std::nullopt};
}

} // namespace norvale
