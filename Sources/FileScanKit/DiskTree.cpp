/*
 * Answers questions about a scanned disk tree that is stored as columns, where a directory or file
 * is just a row number. Names, parents and sizes come from contents_, which is shared and
 * constant; totals and states come from figures_, which belongs to this tree. Paths aren't stored
 * but put together from the names on the way up to the root, and searched for from the root down.
 */
#include "DiskTree.h"

#include <Data/Utf8.h>
#include <Files/Path.h>
#include <Text/Compare.h>
#include <algorithm>
#include <ranges>

namespace norvale {
namespace {

template <class Value, class Row>
const Value& at(const Column<Value>& column, Row row) {
    // Checked access: a row from another, larger tree throws instead of reading beyond the column.
    return column.at(static_cast<std::size_t>(row.index));
}

} // namespace

DiskTree::DiskTree(std::shared_ptr<const Contents> contents, TreeFigures figures) :
    contents_(std::move(contents)), figures_(std::move(figures)) {}

std::int64_t DiskTree::countDirectories(DirectoryState state) const {
    return std::ranges::count_if(figures_.state, [&](DirectoryState each) { return each.contains(state); });
}

std::int64_t DiskTree::storageBytes() const {
    // Must be kept in step with the columns. 1,000 directories and 10,000 files come to 63,000 +
    // 270,000 bytes, plus the names.
    constexpr auto directoryRow = 63, fileRow = 27; // the columns' widths added up
    return directoryCount() * directoryRow + fileCount() * fileRow + static_cast<std::int64_t>(names().size());
}

std::string_view DiskTree::nameBytes(Item item) const {
    auto bytes = [&](const auto& columns, auto row) {
        // A view into the shared names, valid only as long as the contents live.
        return std::string_view(names().data() + at(columns.nameOffset, row), at(columns.nameLength, row));
    };
    if (auto* directory = std::get_if<Directory>(&item)) return bytes(directories(), *directory);
    return bytes(files(), std::get<File>(item));
}

std::string DiskTree::directoryName(Directory directory) const { return itemName(directory); }
std::string DiskTree::fileName(File file) const { return itemName(file); }
// Repaired for display. Paths are built from the raw bytes instead, since a repaired name might
// not lead to the file.
std::string DiskTree::itemName(Item item) const { return mac::repairText(nameBytes(item)); }

std::string DiskTree::directoryPath(Directory directory) const {
    std::vector<std::string_view> names;
    // Collects the names from the bottom up, hence the reversal below. The parent is used
    // unchecked, which relies on the root being the only row without one. For the root itself the
    // loop doesn't run and its path is returned.
    for (; directory != root; directory = *parent(directory))
        names.push_back(nameBytes(directory));
    auto path = rootPath();
    for (auto name : names | std::views::reverse)
        path = mac::joined(path, name);
    return path;
}

std::string DiskTree::filePath(File file, Directory parent) const {
    return mac::joined(directoryPath(parent), nameBytes(file));
}

std::string DiskTree::itemPath(Item item, Directory parent) const {
    // A directory knows its own way up, so `parent` matters only for files, which have no parent
    // column in use here.
    if (auto* directory = std::get_if<Directory>(&item)) return directoryPath(*directory);
    return filePath(std::get<File>(item), parent);
}

std::optional<DiskTree::Directory> DiskTree::parent(Directory directory) const {
    // A negative row stands for no parent.
    auto row = at(directories().parent, directory);
    return row < 0 ? std::nullopt : std::optional(Directory{row});
}

std::optional<DiskTree::Directory> DiskTree::directoryAtPath(std::string_view path) const {
    if (path == rootPath()) return root;
    if (!path.starts_with(mac::joined(rootPath(), ""))) return {};
    auto current = root;
    for (auto part : path.substr(rootPath().size()) | std::views::split('/')) {
        std::string_view name(part.begin(), part.end());
        // The rest of the path usually begins with a slash, which yields an empty first part.
        // Doubled and closing slashes are skipped in the same way.
        if (name.empty()) continue;
        auto inside = subdirectories(current);
        // Compares raw bytes, so case and Unicode form must match exactly. Only directories are
        // searched: the path of a file gives nothing.
        auto found = std::ranges::find(inside, name, [&](Directory each) { return nameBytes(each); });
        if (found == inside.end()) return {};
        current = *found;
    }
    return current;
}

SizeTotals DiskTree::directoryTotals(Directory directory) const {
    // Ready sums for the whole subtree, so no walk is needed.
    return {.fileCount = at(figures_.subtreeFiles, directory),
            .directoryCount = at(figures_.subtreeDirectories, directory),
            .logicalBytes = at(figures_.logical, directory),
            .allocatedBytes = at(figures_.allocated, directory)};
}

std::int64_t DiskTree::directoryAllocatedBytes(Directory directory) const { return at(figures_.allocated, directory); }
DirectoryState DiskTree::directoryState(Directory directory) const { return at(figures_.state, directory); }
std::uint32_t DiskTree::directoryFlags(Directory directory) const { return at(directories().flags, directory); }
std::int32_t DiskTree::subtreeUnreadableCount(Directory directory) const {
    return at(figures_.subtreeUnreadable, directory);
}
std::int32_t DiskTree::subtreeCloudCount(Directory directory) const { return at(figures_.subtreeCloud, directory); }

std::int64_t DiskTree::fileAllocatedBytes(File file) const {
    // The shared contents still hold the size of a removed file; its state in the figures is what
    // makes it count as 0.
    return fileState(file).contains(FileState::removed) ? 0 : at(files().allocated, file);
}
std::int64_t DiskTree::fileLogicalBytes(File file) const {
    return fileState(file).contains(FileState::removed) ? 0 : at(files().logical, file);
}
FileState DiskTree::fileState(File file) const { return at(figures_.fileState, file); }
std::uint32_t DiskTree::fileFlags(File file) const { return at(files().flags, file); }

std::int64_t DiskTree::itemAllocatedBytes(Item item) const {
    if (auto* directory = std::get_if<Directory>(&item)) return directoryAllocatedBytes(*directory);
    return fileAllocatedBytes(std::get<File>(item));
}

DiskTree::RowRange<DiskTree::Directory> DiskTree::subdirectories(Directory directory) const {
    // Children lie in consecutive rows: a first child of 10 and a count of 3 mean rows 10, 11 and
    // 12. Any reordering of the directories has to keep siblings together.
    return {at(directories().firstChild, directory), at(directories().childCount, directory)};
}

DiskTree::RowRange<DiskTree::File> DiskTree::directoryFiles(Directory directory) const {
    // The same holds for the files of a directory, which form one run in the file columns.
    return {at(directories().fileStart, directory), at(directories().fileCount, directory)};
}

} // namespace norvale
