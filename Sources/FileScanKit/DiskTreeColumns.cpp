#include "DiskTree.h"

namespace norvale {

DirectoryColumns::DirectoryColumns(std::size_t count) :
    parent(count, -1),
    nameOffset(count),
    nameLength(count),
    flags(count),
    state(count),
    firstChild(count),
    childCount(count),
    fileStart(count),
    fileCount(count),
    allocated(count),
    logical(count),
    subtreeFiles(count),
    subtreeDirectories(count),
    subtreeUnreadable(count),
    subtreeCloud(count) {}

void DirectoryColumns::rollUp() {
    // Parents stand before their children, so from the end every row is complete before it is added to its parent.
    for (auto i = size(); i > 1; --i) {
        auto row = i - 1;
        auto above = static_cast<std::size_t>(parent[row]);
        allocated[above] += allocated[row];
        logical[above] += logical[row];
        subtreeFiles[above] += subtreeFiles[row];
        subtreeDirectories[above] += subtreeDirectories[row] + 1;
        subtreeUnreadable[above] += subtreeUnreadable[row];
        subtreeCloud[above] += subtreeCloud[row];
    }
}

} // namespace norvale
