/*
 * Walks down and up a chain of folders while holding few of them open. Each level keeps its
 * folder's identity even after the folder is closed, so that the way back can be proved.
 */
#include "FolderStack.h"

#include "CheckedItem.h"

namespace norvale {
namespace {

constexpr std::size_t heldOpen = 32;

} // namespace

std::optional<DeletionResult> FolderStack::enter(const std::string& name, const mac::EntryStatus& status) {
    auto folder = current().openFolder(name);
    if (!folder) return notOpened(folder.error());
    auto opened = folder->status();
    if (!opened || opened->identity != status.identity) return changedMeanwhile();
    // With 32 levels the first is closed before the next is added, with 33 the second, and so on.
    if (levels_.size() >= heldOpen) levels_[levels_.size() - heldOpen].folder.reset();
    levels_.push_back({std::move(*folder), status.identity});
    return std::nullopt;
}

std::optional<DeletionResult> FolderStack::leave() {
    auto left = std::move(levels_.back());
    levels_.pop_back();
    if (levels_.empty() || levels_.back().folder) return std::nullopt;
    // The folder may have been moved meanwhile, so its parent needn't be the one it was entered
    // from.
    auto parent = left.folder->openParent();
    if (!parent) return DeletionResult::failure(parent.error());
    auto status = parent->status();
    if (!status || status->identity != levels_.back().identity) return changedMeanwhile();
    levels_.back().folder = std::move(*parent);
    return std::nullopt;
}

} // namespace norvale
