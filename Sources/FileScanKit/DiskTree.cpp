#include "DiskTree.h"

#include <Data/Utf8.h>
#include <Files/Path.h>
#include <Text/Compare.h>
#include <algorithm>
#include <ranges>

namespace norvale {
namespace {

template <class Value, class Row>
const Value& at(const std::vector<Value>& column, Row row) {
    return column.at(static_cast<std::size_t>(row.index));
}

template <class Row>
std::vector<Row> rows(std::int32_t first, std::int32_t count) {
    std::vector<Row> rows;
    rows.reserve(static_cast<std::size_t>(count));
    for (auto index = first; index < first + count; ++index)
        rows.push_back({index});
    return rows;
}

} // namespace

DiskTree::DiskTree(std::shared_ptr<const Contents> contents, DirectoryColumns directories, FileColumns files) :
    contents_(std::move(contents)), directories_(std::move(directories)), files_(std::move(files)) {}

std::int64_t DiskTree::countDirectories(DirectoryState state) const {
    return std::ranges::count_if(directories_.state, [&](DirectoryState each) { return each.contains(state); });
}

std::int64_t DiskTree::storageBytes() const {
    constexpr auto directoryRow = 71, fileRow = 27; // the columns' widths added up
    return directoryCount() * directoryRow + fileCount() * fileRow + static_cast<std::int64_t>(names().size());
}

std::string_view DiskTree::nameBytes(Item item) const {
    auto bytes = [&](const auto& columns, auto row) {
        return std::string_view(names().data() + at(columns.nameOffset, row), at(columns.nameLength, row));
    };
    if (auto* directory = std::get_if<Directory>(&item)) return bytes(directories_, *directory);
    return bytes(files_, std::get<File>(item));
}

std::string DiskTree::directoryName(Directory directory) const { return itemName(directory); }
std::string DiskTree::fileName(File file) const { return itemName(file); }
std::string DiskTree::itemName(Item item) const { return mac::repairText(nameBytes(item)); }

std::string DiskTree::directoryPath(Directory directory) const {
    std::vector<std::string_view> names;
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
    if (auto* directory = std::get_if<Directory>(&item)) return directoryPath(*directory);
    return filePath(std::get<File>(item), parent);
}

std::optional<DiskTree::Directory> DiskTree::parent(Directory directory) const {
    auto row = at(directories_.parent, directory);
    return row < 0 ? std::nullopt : std::optional(Directory{row});
}

std::optional<DiskTree::Directory> DiskTree::directoryAtPath(std::string_view path) const {
    if (path == rootPath()) return root;
    if (!path.starts_with(mac::joined(rootPath(), ""))) return {};
    auto current = root;
    for (auto part : path.substr(rootPath().size()) | std::views::split('/')) {
        std::string_view name(part.begin(), part.end());
        if (name.empty()) continue;
        auto inside = subdirectories(current);
        auto found = std::ranges::find(inside, name, [&](Directory each) { return nameBytes(each); });
        if (found == inside.end()) return {};
        current = *found;
    }
    return current;
}

SizeTotals DiskTree::directoryTotals(Directory directory) const {
    return {.fileCount = at(directories_.subtreeFiles, directory),
            .directoryCount = at(directories_.subtreeDirectories, directory),
            .logicalBytes = at(directories_.logical, directory),
            .allocatedBytes = at(directories_.allocated, directory)};
}

std::int64_t DiskTree::directoryAllocatedBytes(Directory directory) const {
    return at(directories_.allocated, directory);
}
DirectoryState DiskTree::directoryState(Directory directory) const { return at(directories_.state, directory); }
std::uint32_t DiskTree::directoryFlags(Directory directory) const { return at(directories_.flags, directory); }
std::int32_t DiskTree::subtreeUnreadableCount(Directory directory) const {
    return at(directories_.subtreeUnreadable, directory);
}
std::int32_t DiskTree::subtreeCloudCount(Directory directory) const { return at(directories_.subtreeCloud, directory); }

std::int64_t DiskTree::fileAllocatedBytes(File file) const { return at(files_.allocated, file); }
std::int64_t DiskTree::fileLogicalBytes(File file) const { return at(files_.logical, file); }
FileState DiskTree::fileState(File file) const { return at(files_.state, file); }
std::uint32_t DiskTree::fileFlags(File file) const { return at(files_.flags, file); }

std::int64_t DiskTree::itemAllocatedBytes(Item item) const {
    if (auto* directory = std::get_if<Directory>(&item)) return directoryAllocatedBytes(*directory);
    return fileAllocatedBytes(std::get<File>(item));
}

std::vector<DiskTree::Directory> DiskTree::subdirectories(Directory directory) const {
    return rows<Directory>(at(directories_.firstChild, directory), at(directories_.childCount, directory));
}

std::vector<DiskTree::File> DiskTree::directoryFiles(Directory directory) const {
    return rows<File>(at(directories_.fileStart, directory), at(directories_.fileCount, directory));
}

std::vector<DiskTree::Item> DiskTree::sortedChildren(Directory directory, std::optional<std::size_t> limit) const {
    std::vector<Item> items;
    for (auto each : subdirectories(directory))
        if (!directoryState(each).contains(DirectoryState::removed)) items.push_back(each);
    for (auto each : directoryFiles(directory))
        if (!fileState(each).contains(FileState::removed)) items.push_back(each);

    auto size = [&](Item item) { return itemAllocatedBytes(item); };
    std::ranges::sort(items, {}, [&](Item item) { return std::pair(-size(item), item); });
    auto end = std::min(limit.value_or(items.size()), items.size());
    // Comparing names is slow, and most sizes differ: only items of one size are put in the order of their names.
    for (std::size_t start = 0; start < end;) {
        auto sameSize = std::ranges::upper_bound(items.begin() + static_cast<std::ptrdiff_t>(start), items.end(),
                                                 size(items[start]), std::greater(), size);
        std::vector<Item> same(items.begin() + static_cast<std::ptrdiff_t>(start), sameSize);
        if (same.size() > 1) mac::sortLikeFinder(same, [&](Item item) { return itemName(item); });
        std::ranges::copy(same, items.begin() + static_cast<std::ptrdiff_t>(start));
        start += same.size();
    }
    items.resize(end);
    return items;
}

} // namespace norvale
