/*
 * Finds what keeps an item from being removed. The rules for its path come first; only when they
 * have no objection do the flags from the scan decide, by one overload for folders and one for
 * files.
 */
#include "SpaceItemLock.h"

namespace norvale {
namespace {

std::optional<SpaceLensLock> lockByState(DiskTree::Directory directory, const DiskTree& tree) {
    auto state = tree.directoryState(directory);
    // The first match wins, so a mount point with cloud files inside reports diskRoot, not cloud.
    if (state.contains(DirectoryState::skippedByRule)) return SpaceLensLock::outsideUserArea;
    if (state.contains(DirectoryState::privacyProtected)) return SpaceLensLock::privacyProtected;
    if (state.contains(DirectoryState::mountPoint)) return SpaceLensLock::diskRoot;
    // Also counts the folder itself.
    if (tree.subtreeCloudCount(directory) > 0) return SpaceLensLock::cloud;
    return std::nullopt;
}

std::optional<SpaceLensLock> lockByState(DiskTree::File file, const DiskTree& tree) {
    if (tree.fileState(file).contains(FileState::dataless)) return SpaceLensLock::cloud;
    return std::nullopt;
}

} // namespace

std::optional<SpaceLensLock> itemLock(const SpaceSelection& item, const DiskTree& tree, const std::string& home) {
    if (auto lock = SpaceLensLocks::lock(item.path(tree), home)) return lock;
    return std::visit([&](auto row) { return lockByState(row, tree); }, item.item);
}

} // namespace norvale
