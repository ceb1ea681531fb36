/*
 * Allocates the columns of a tree, one row per entry, and turns each directory's own figures into
 * totals for everything below it. `rollUp` works in place and so must run just once: a second pass
 * would add the same sums again.
 */
#include "DiskTree.h"

namespace norvale {

DirectoryColumns::DirectoryColumns(std::size_t count) :
    parent(count, -1),
    nameOffset(count, 0),
    nameLength(count, 0),
    flags(count, 0),
    firstChild(count, 0),
    childCount(count, 0),
    fileStart(count, 0),
    fileCount(count, 0) {}

TreeFigures::TreeFigures(std::size_t directoryCount, std::size_t fileCount) :
    state(directoryCount, DirectoryState{}),
    allocated(directoryCount, 0),
    logical(directoryCount, 0),
    subtreeFiles(directoryCount, 0),
    subtreeDirectories(directoryCount, 0),
    subtreeUnreadable(directoryCount, 0),
    subtreeCloud(directoryCount, 0),
    fileState(fileCount) {}

void TreeFigures::rollUp(const Column<std::int32_t>& parent) {
    // Parents stand before their children, so from the end every row is complete before it is added to its parent.
    for (auto i = parent.size(); i > 1; --i) {
        auto row = i - 1;
        auto above = static_cast<std::size_t>(parent[row]);
        allocated[above] += allocated[row];
        logical[above] += logical[row];
        subtreeFiles[above] += subtreeFiles[row];
        // The extra one is the child itself: with A in the root and B in A, A gets 1 and the root
        // 2.
        subtreeDirectories[above] += subtreeDirectories[row] + 1;
        subtreeUnreadable[above] += subtreeUnreadable[row];
        subtreeCloud[above] += subtreeCloud[row];
    }
}

} // namespace norvale
