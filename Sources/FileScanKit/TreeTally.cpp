/*
 * Joins what the workers of a scan have collected into one finished tree. Each worker appends to
 * its own TreeTally, where name offsets and file rows count from that tally's start. assembleTree
 * checks the totals, sizes the columns once, then lets fillIn copy each tally to its place and
 * shift those numbers. Directory ids are already rows of the finished tree, so they are used
 * unshifted.
 */
#include "TreeTally.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace norvale {
namespace {

/// Where a tally's names and files begin in the tree.
struct Base {
    // Added to the tally's name offsets, as `file` is to its file rows. If the last tally has 100
    // name bytes and 5 files, the next one gets 100 and 5: its name offset 10 becomes 110 and its
    // file row 2 becomes 7.
    std::uint32_t name = 0;
    std::int32_t file = 0;
};

void resize(FileColumns& files, std::size_t count) {
    files.nameOffset.resize(count);
    files.nameLength.resize(count);
    files.allocated.resize(count);
    files.logical.resize(count);
    files.flags.resize(count);
}

/// Takes over what one worker has found.
void fillIn(DiskTree::Contents& contents, TreeFigures& figures, const TreeTally& tally, Base base) {
    std::ranges::copy(tally.names, contents.names.begin() + base.name);
    auto& files = contents.files;
    for (auto row = static_cast<std::size_t>(base.file); const auto& file : tally.files) {
        files.nameOffset[row] = file.name.offset + base.name;
        files.nameLength[row] = file.name.length;
        files.allocated[row] = file.allocated;
        files.logical[row] = file.logical;
        files.flags[row] = file.flags;
        figures.fileState[row] = file.state;
        ++row;
    }
    for (const auto& meta : tally.directories) {
        auto row = static_cast<std::size_t>(meta.id);
        contents.directories.parent[row] = meta.parent;
        contents.directories.nameOffset[row] = meta.name.offset + base.name;
        contents.directories.nameLength[row] = meta.name.length;
        contents.directories.flags[row] = meta.flags;
        // The directory's content record may sit in another tally, filled in earlier or later, so
        // state and cloud count are added to, not overwritten.
        figures.state[row].insert(meta.state);
        figures.subtreeCloud[row] += meta.state.contains(DirectoryState::dataless);
    }
    for (const auto& content : tally.contents) {
        auto row = static_cast<std::size_t>(content.id);
        contents.directories.firstChild[row] = content.firstChild;
        contents.directories.childCount[row] = content.childCount;
        contents.directories.fileStart[row] = content.fileStart + base.file;
        contents.directories.fileCount[row] = content.fileCount;
        figures.allocated[row] = content.allocated;
        figures.logical[row] = content.logical;
        figures.subtreeFiles[row] = content.fileCount;
        figures.subtreeCloud[row] += content.cloudFiles;
        figures.subtreeUnreadable[row] = content.unreadable;
        if (content.unreadable) figures.state[row].insert(DirectoryState::unreadable);
    }
}

} // namespace

TreeTally::TreeTally(int maxIssuesKept) : issues(maxIssuesKept) {
    // Memory that isn't written to costs nothing, and making room later does.
    constexpr std::size_t rows = 512 * 1024;
    names.reserve(16 * rows);
    files.reserve(rows);
    directories.reserve(rows / 8);
    contents.reserve(rows / 8);
}

NameRange TreeTally::addName(std::string_view name) {
    auto offset = static_cast<std::uint32_t>(names.size());
    names.insert(names.end(), name.begin(), name.end());
    // Only the length is clipped: a name of 70,000 bytes is stored whole, but its range covers the
    // first 65,535.
    return {offset, static_cast<std::uint16_t>(std::min<std::size_t>(name.size(), 65535))};
}

// Both limits are inclusive. assembleTree applies them to the sums over all tallies, so neither a
// base nor a shifted offset can wrap, and a tally whose offsets outgrew 32 bits in addName is
// turned down too.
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

    contents.names.resize(nameBytes);
    contents.directories = DirectoryColumns(directoryCount);
    resize(contents.files, fileCount);
    TreeFigures figures(directoryCount, fileCount);
    // The last tally gets base 0, which keeps the root's path at the start of the names. The base
    // has to advance before pop_back destroys the tally it is counted from.
    for (Base base; !tallies.empty(); tallies.pop_back()) {
        const auto& tally = tallies.back();
        fillIn(contents, figures, tally, base);
        base.name += static_cast<std::uint32_t>(tally.names.size());
        base.file += static_cast<std::int32_t>(tally.files.size());
    }
    // Until here the subtree figures hold just each directory's own share. The parent column must
    // be complete first, so this waits for the last tally.
    figures.rollUp(contents.directories.parent);
    contents.duration = mac::ContinuousClock::now() - startedAt;
    return std::make_shared<const DiskTree>(std::make_shared<const DiskTree::Contents>(std::move(contents)),
                                            std::move(figures));
}

} // namespace norvale
