#pragma once

#include <FileScanKit/DiskTree.h>
#include <vector>

namespace norvale {

/// The open folder and the way to it and back.
struct SpaceNavigation {
    DiskTree::Directory current = DiskTree::root;
    std::vector<DiskTree::Directory> backStack = {}; ///< the latest last, as in the other one
    std::vector<DiskTree::Directory> forwardStack = {};

    bool operator==(const SpaceNavigation&) const = default;

    bool canGoBack() const { return !backStack.empty(); }
    bool canGoForward() const { return !forwardStack.empty(); }
    void open(DiskTree::Directory directory);
    void goBack();
    void goForward();
    /// Leaves the folders that are gone from the tree, for the nearest one above that is still there.
    void leaveRemoved(const DiskTree& tree);

    /// From the root down to the folder, both included.
    static std::vector<DiskTree::Directory> pathFromRoot(DiskTree::Directory directory, const DiskTree& tree);
    /// Whether people see the folder as one file. The root never counts as one.
    static bool isPackage(DiskTree::Directory directory, const DiskTree& tree);
    /// Whether there is anything to see in the folder.
    static bool canOpen(DiskTree::Directory directory, const DiskTree& tree);
};

} // namespace norvale
