#pragma once

#include "DiskTree.h"
#include "IssueTally.h"

#include <Tasks/ContinuousClock.h>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

struct NameRange {
    std::uint32_t offset = 0;
    std::uint16_t length = 0;
};

/// What the listing of its parent tells about a directory.
struct DirectoryMeta {
    std::int32_t id = 0; ///< its row in the finished tree
    std::int32_t parent = -1;
    NameRange name;
    std::uint32_t flags = 0;
    DirectoryState state;
};

/// What its own listing tells about a directory.
struct DirectoryContent {
    std::int32_t id = 0;
    std::int32_t firstChild = 0;
    std::int32_t childCount = 0;
    std::int32_t fileStart = 0; ///< its row in the same tally
    std::int32_t fileCount = 0;
    std::int64_t allocated = 0; ///< of the files directly inside
    std::int64_t logical = 0;
    bool unreadable = false;
    std::int32_t cloudFiles = 0;
};

struct TreeFile {
    NameRange name;
    FileState state;
    std::uint32_t flags = 0;
    std::int64_t allocated = 0;
    std::int64_t logical = 0;
};

/// What one worker of a tree scan has collected.
struct TreeTally {
    Column<char> names;
    Column<DirectoryMeta> directories;
    Column<DirectoryContent> contents;
    Column<TreeFile> files;
    IssueTally issues;
    std::vector<RuleSkip> ruleSkips;
    std::vector<std::string> privacySkips;
    std::vector<RootEntry> rootEntries;

    explicit TreeTally(int maxIssuesKept);

    NameRange addName(std::string_view name);
    std::string_view name(NameRange range) const { return {names.data() + range.offset, range.length}; }
};

/// The most that the rows and offsets of a tree can count.
bool fitsInTree(std::size_t nameBytes, std::size_t rows);

/// Joins the tallies of all workers to a tree, the last one first, whose names begin with the root's path. Each tally
/// is gone when it was added, so that no entry is held in memory twice for long. Null when there are too many entries.
std::shared_ptr<const DiskTree> assembleTree(std::vector<TreeTally> tallies, std::size_t directoryCount,
                                             DiskTree::Contents contents, mac::ContinuousClock::time_point startedAt);

} // namespace norvale
