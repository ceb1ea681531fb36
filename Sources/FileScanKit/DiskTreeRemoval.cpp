#include "DiskTree.h"

namespace norvale {
namespace {

/// Takes items off copies of a tree's columns.
class Remover {
public:
    Remover(DirectoryColumns& directories, FileColumns& files) : directories_(directories), files_(files) {}

    void remove(DiskTree::File file, std::int32_t parent) {
        auto row = static_cast<std::size_t>(file.index);
        auto& state = files_.state.at(row);
        if (state.contains(FileState::removed) || isGone(parent)) return;
        subtractFromParents(parent, {.allocated = files_.allocated[row],
                                     .logical = files_.logical[row],
                                     .files = 1,
                                     .cloud = state.contains(FileState::dataless)});
        files_.allocated[row] = files_.logical[row] = 0;
        state.insert(FileState::removed);
    }

    void remove(DiskTree::Directory directory, std::int32_t parent) {
        auto row = static_cast<std::size_t>(directory.index);
        auto& state = directories_.state.at(row);
        if (directory == DiskTree::root || state.contains(DirectoryState::removed) || isGone(parent)) return;
        subtractFromParents(directories_.parent[row], {.allocated = directories_.allocated[row],
                                                       .logical = directories_.logical[row],
                                                       .files = directories_.subtreeFiles[row],
                                                       .directories = directories_.subtreeDirectories[row] + 1,
                                                       .unreadable = directories_.subtreeUnreadable[row],
                                                       .cloud = directories_.subtreeCloud[row]});
        state.insert(DirectoryState::removed);
    }

private:
    struct Change {
        std::int64_t allocated = 0, logical = 0, files = 0, directories = 0;
        std::int32_t unreadable = 0, cloud = 0;
    };

    /// Whether the directory or one above it was removed before, together with everything in it.
    bool isGone(std::int32_t directory) const {
        for (; directory >= 0; directory = directories_.parent.at(static_cast<std::size_t>(directory)))
            if (directories_.state.at(static_cast<std::size_t>(directory)).contains(DirectoryState::removed))
                return true;
        return false;
    }

    void subtractFromParents(std::int32_t directory, const Change& change) {
        for (; directory >= 0; directory = directories_.parent[static_cast<std::size_t>(directory)]) {
            auto row = static_cast<std::size_t>(directory);
            directories_.allocated[row] -= change.allocated;
            directories_.logical[row] -= change.logical;
            directories_.subtreeFiles[row] -= change.files;
            directories_.subtreeDirectories[row] -= change.directories;
            directories_.subtreeUnreadable[row] -= change.unreadable;
            directories_.subtreeCloud[row] -= change.cloud;
        }
    }

    DirectoryColumns& directories_;
    FileColumns& files_;
};

} // namespace

std::shared_ptr<const DiskTree> DiskTree::removing(std::span<const Removal> items) const {
    auto directories = directories_;
    auto files = files_;
    Remover remover(directories, files);
    for (const auto& [item, parent] : items)
        std::visit([&](auto row) { remover.remove(row, parent.index); }, item);
    return std::make_shared<const DiskTree>(contents_, std::move(directories), std::move(files));
}

} // namespace norvale
