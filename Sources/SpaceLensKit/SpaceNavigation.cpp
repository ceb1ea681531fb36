/*
 * Keeps the way through the folders: the current one, and two stacks for back and forward. open()
 * starts a new branch, while goBack() and goForward() pass the current folder to the opposite
 * stack. After a removal leaveRemoved() takes the folders that are gone out of all three.
 */
#include "SpaceNavigation.h"

#include <Files/PackageTypes.h>
#include <algorithm>
#include <utility>

namespace norvale {
namespace {

bool isGone(DiskTree::Directory directory, const DiskTree& tree) {
    // The folders above count too, since what is inside a removed one is gone with it.
    for (std::optional each = directory; each; each = tree.parent(*each))
        if (tree.directoryState(*each).contains(DirectoryState::removed)) return true;
    return false;
}

/// Without the folders that are gone, and without steps that lead to where one already is.
void removeGone(std::vector<DiskTree::Directory>& stack, DiskTree::Directory current, const DiskTree& tree) {
    std::erase_if(stack, [&](DiskTree::Directory each) { return isGone(each, tree); });
    // Dropping X from A, X, A leaves A twice in a row. With such repeats merged, a single pop is
    // enough to clear the current folder from the top.
    stack.erase(std::ranges::unique(stack).begin(), stack.end());
    if (!stack.empty() && stack.back() == current) stack.pop_back();
}

} // namespace

void SpaceNavigation::open(DiskTree::Directory directory) {
    if (directory == current) return;
    backStack.push_back(std::exchange(current, directory));
    forwardStack.clear();
}

void SpaceNavigation::goBack() {
    if (!canGoBack()) return;
    forwardStack.push_back(std::exchange(current, backStack.back()));
    backStack.pop_back();
}

void SpaceNavigation::goForward() {
    if (!canGoForward()) return;
    backStack.push_back(std::exchange(current, forwardStack.back()));
    forwardStack.pop_back();
}

void SpaceNavigation::leaveRemoved(const DiskTree& tree) {
    // Settles on the nearest folder that is left before the stacks are compared with it. Relies on
    // a root that isn't removed, as it has no parent to go to.
    while (isGone(current, tree))
        current = *tree.parent(current);
    removeGone(backStack, current, tree);
    removeGone(forwardStack, current, tree);
}

std::vector<DiskTree::Directory> SpaceNavigation::pathFromRoot(DiskTree::Directory directory, const DiskTree& tree) {
    std::vector<DiskTree::Directory> path;
    for (std::optional each = directory; each; each = tree.parent(*each))
        path.push_back(*each);
    std::ranges::reverse(path);
    return path;
}

bool SpaceNavigation::isPackage(DiskTree::Directory directory, const DiskTree& tree) {
    // A measured place that is itself a package isn't treated as one.
    return directory != DiskTree::root && mac::isPackage(tree.nameBytes(directory));
}

bool SpaceNavigation::canOpen(DiskTree::Directory directory, const DiskTree& tree) {
    // Any flag at all keeps a folder closed, and so does having nothing inside.
    if (!tree.directoryState(directory).isEmpty() || isPackage(directory, tree)) return false;
    return !tree.subdirectories(directory).empty() || !tree.directoryFiles(directory).empty();
}

} // namespace norvale
