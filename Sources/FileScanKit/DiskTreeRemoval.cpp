/*
 * Makes a new tree from an old one by changing only a copy of the figures, while both share the
 * same contents. For each item, `Remover` first checks that it hasn't already gone, by itself or
 * with a directory above, then subtracts its figures from every directory up to the root and marks
 * it. The marks left by earlier items steer the later ones, so a list may name both a folder and
 * something inside it.
 */
#include "DiskTree.h"

namespace norvale {
namespace {

/// Takes items off a copy of a tree's figures.
class Remover {
public:
    Remover(const DiskTree& tree, TreeFigures& figures) :
        files_(tree.files()), parent_(tree.directories().parent), figures_(figures) {}

    // A file's row doesn't hold its directory, so the caller has to supply the right one: the
    // sizes are taken off there and upward.
    void remove(DiskTree::File file, std::int32_t parent) {
        auto row = static_cast<std::size_t>(file.index);
        auto& state = figures_.fileState.at(row);
        if (state.contains(FileState::removed) || isGone(parent)) return;
        subtractFromParents(parent, {.allocated = files_.allocated[row],
                                     .logical = files_.logical[row],
                                     .files = 1,
                                     .cloud = state.contains(FileState::dataless)});
        state.insert(FileState::removed);
    }

    void remove(DiskTree::Directory directory, std::int32_t parent) {
        auto row = static_cast<std::size_t>(directory.index);
        auto& state = figures_.state.at(row);
        if (directory == DiskTree::root || state.contains(DirectoryState::removed) || isGone(parent)) return;
        // The figures are the current ones, already less what was removed inside. If a folder of
        // 100 bytes loses a file of 30 first, 70 follow with the folder. In the other order 100 go
        // at once and the file is then ignored.
        subtractFromParents(parent_[row], {.allocated = figures_.allocated[row],
                                           .logical = figures_.logical[row],
                                           .files = figures_.subtreeFiles[row],
                                           .directories = figures_.subtreeDirectories[row] + 1,
                                           .unreadable = figures_.subtreeUnreadable[row],
                                           .cloud = figures_.subtreeCloud[row]});
        // Only this row is marked, not those below it, and its own totals stay as they were. To
        // learn whether something deeper is gone, the directories above it must be checked too.
        state.insert(DirectoryState::removed);
    }

private:
    struct Change {
        std::int64_t allocated = 0, logical = 0;
        std::int32_t files = 0, directories = 0, unreadable = 0, cloud = 0;
    };

    /// Whether the directory or one above it was removed before, together with everything in it.
    bool isGone(std::int32_t directory) const {
        // The root's parent of -1 ends the climb.
        for (; directory >= 0; directory = parent_.at(static_cast<std::size_t>(directory)))
            if (figures_.state.at(static_cast<std::size_t>(directory)).contains(DirectoryState::removed)) return true;
        return false;
    }

    void subtractFromParents(std::int32_t directory, const Change& change) {
        for (; directory >= 0; directory = parent_[static_cast<std::size_t>(directory)]) {
            auto row = static_cast<std::size_t>(directory);
            figures_.allocated[row] -= change.allocated;
            figures_.logical[row] -= change.logical;
            figures_.subtreeFiles[row] -= change.files;
            figures_.subtreeDirectories[row] -= change.directories;
            figures_.subtreeUnreadable[row] -= change.unreadable;
            figures_.subtreeCloud[row] -= change.cloud;
        }
    }

    const FileColumns& files_;
    const Column<std::int32_t>& parent_;
    TreeFigures& figures_;
};

} // namespace

std::shared_ptr<const DiskTree> DiskTree::removing(std::span<const Removal> items) const {
    auto figures = figures_;
    Remover remover(*this, figures);
    for (const auto& [item, parent] : items)
        std::visit([&](auto row) { remover.remove(row, parent.index); }, item);
    return std::make_shared<const DiskTree>(contents_, std::move(figures));
}

} // namespace norvale
