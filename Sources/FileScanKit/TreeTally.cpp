#include "TreeTally.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <numeric>

namespace norvale {
namespace {

template <class Value>
void append(std::vector<Value>& to, std::vector<Value>& from) {
    to.insert(to.end(), std::make_move_iterator(from.begin()), std::make_move_iterator(from.end()));
}

void reserve(FileColumns& files, std::size_t count) {
    files.nameOffset.reserve(count);
    files.nameLength.reserve(count);
    files.allocated.reserve(count);
    files.logical.reserve(count);
    files.flags.reserve(count);
    files.state.reserve(count);
}

void append(FileColumns& to, FileColumns& from, std::uint32_t nameBase) {
    std::ranges::transform(from.nameOffset, std::back_inserter(to.nameOffset),
                           [&](std::uint32_t offset) { return offset + nameBase; });
    append(to.nameLength, from.nameLength);
    append(to.allocated, from.allocated);
    append(to.logical, from.logical);
    append(to.flags, from.flags);
    append(to.state, from.state);
}

void fillIn(DirectoryColumns& directories, const DirectoryMeta& meta, std::uint32_t nameBase) {
    auto row = static_cast<std::size_t>(meta.id);
    directories.parent[row] = meta.parent;
    directories.nameOffset[row] = meta.name.offset + nameBase;
    directories.nameLength[row] = meta.name.length;
    directories.flags[row] = meta.flags;
    directories.state[row].insert(meta.state);
    directories.subtreeCloud[row] += meta.state.contains(DirectoryState::dataless);
}

void fillIn(DirectoryColumns& directories, const DirectoryContent& content, std::int32_t fileBase) {
    auto row = static_cast<std::size_t>(content.id);
    directories.firstChild[row] = content.firstChild;
    directories.childCount[row] = content.childCount;
    directories.fileStart[row] = content.fileStart + fileBase;
    directories.fileCount[row] = content.fileCount;
    directories.allocated[row] = content.allocated;
    directories.logical[row] = content.logical;
    directories.subtreeFiles[row] = content.fileCount;
    directories.subtreeCloud[row] += content.cloudFiles;
    if (!content.unreadable) return;
    directories.state[row].insert(DirectoryState::unreadable);
    directories.subtreeUnreadable[row] = 1;
}

} // namespace

NameRange TreeTally::addName(std::string_view name) {
    auto offset = static_cast<std::uint32_t>(names.size());
    names.insert(names.end(), name.begin(), name.end());
    return {offset, static_cast<std::uint16_t>(std::min<std::size_t>(name.size(), 65535))};
}

void TreeTally::addFile(NameRange name, std::int64_t allocated, std::int64_t logical, std::uint32_t flags,
                        FileState state) {
    files.nameOffset.push_back(name.offset);
    files.nameLength.push_back(name.length);
    files.allocated.push_back(allocated);
    files.logical.push_back(logical);
    files.flags.push_back(flags);
    files.state.push_back(state);
}

bool fitsInTree(std::size_t nameBytes, std::size_t rows) {
    return nameBytes <= std::numeric_limits<std::uint32_t>::max() &&
           rows <= static_cast<std::size_t>(std::numeric_limits<std::int32_t>::max());
}

std::shared_ptr<const DiskTree> assembleTree(std::vector<TreeTally> tallies, std::size_t directoryCount,
                                             DiskTree::Contents contents, mac::ContinuousClock::time_point startedAt) {
    auto sum = [&](auto count) {
        return std::transform_reduce(tallies.begin(), tallies.end(), std::size_t(0), std::plus(), count);
    };
    auto nameBytes = sum([](const TreeTally& tally) { return tally.names.size(); });
    auto fileCount = sum([](const TreeTally& tally) { return tally.files.size(); });
    if (!fitsInTree(nameBytes, fileCount)) return nullptr;

    DirectoryColumns directories(directoryCount);
    FileColumns files;
    reserve(files, fileCount);
    contents.names.reserve(nameBytes);
    while (!tallies.empty()) {
        auto tally = std::move(tallies.back());
        tallies.pop_back();
        auto nameBase = static_cast<std::uint32_t>(contents.names.size());
        auto fileBase = static_cast<std::int32_t>(files.size());
        append(contents.names, tally.names);
        append(files, tally.files, nameBase);
        for (const auto& meta : tally.directories)
            fillIn(directories, meta, nameBase);
        for (const auto& content : tally.contents)
            fillIn(directories, content, fileBase);
    }
    directories.rollUp();
    contents.duration = mac::ContinuousClock::now() - startedAt;
    return std::make_shared<const DiskTree>(std::make_shared<const DiskTree::Contents>(std::move(contents)),
                                            std::move(directories), std::move(files));
}

} // namespace norvale
