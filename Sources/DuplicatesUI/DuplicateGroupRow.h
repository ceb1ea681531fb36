#pragma once

#include <DuplicatesKit/DuplicateScan.h>
#include <LargeFilesKit/LargeFileKind.h>
#include <SectionKit/ItemSelection.h>
#include <Text/Compare.h>

#include <memory>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// A copy as the table shows it.
struct DuplicateFileRow {
    ItemNumber number = 0; ///< its place among all copies that the search found
    DuplicateFile file;
    std::string folder;    ///< "Movies › Holidays", empty right in the place that was searched
    std::string spaceNote; ///< why removing it frees less than its size; empty when it doesn't
    bool isExtra = false;  ///< one that "Select Extras" checks

    std::string name() const;
};

/// A group of copies as the table shows it.
struct DuplicateGroupRow {
    std::shared_ptr<const DuplicateGroup> group;
    std::vector<DuplicateFileRow> files; ///< in the order of the group's
    LargeFileKind kind = LargeFileKind::other;
    std::string kindTitle;
    std::optional<std::string> typeIdentifier;

    /// `root` is the place that was searched, links resolved; `numbers` are those of the copies.
    DuplicateGroupRow(std::shared_ptr<const DuplicateGroup> itsGroup, const std::string& root,
                      const std::vector<ItemNumber>& numbers);

    const std::string& id() const { return group->id(); }
    std::string name() const { return files.front().name(); }
    std::size_t copyCount() const { return files.size(); }
    std::int64_t size() const { return group->size(); }
    std::int64_t reclaimableBytes() const { return group->reclaimableBytes; }

    /// Looks at the names and folders of all copies.
    bool matches(const mac::TextSearch& search) const;
    std::size_t countIn(const ItemSelection& copies) const;
    /// What removing these copies frees.
    std::int64_t freedBytes(const ItemSelection& removed) const;
};

/// Shared, so that filtering and sorting tens of thousands moves no texts.
using DuplicateGroupRows = std::vector<std::shared_ptr<const DuplicateGroupRow>>;

/// Takes long with many copies: for workers.
DuplicateGroupRows makeRows(const std::shared_ptr<const DuplicateScan>& scan);
/// Of all rows that the search found.
std::size_t copyCount(const DuplicateGroupRows& found);

/// The row without the copies at these paths: the same one when it has none of them, null when nothing is left to free.
std::shared_ptr<const DuplicateGroupRow> removing(const std::set<std::string>& paths,
                                                  const std::shared_ptr<const DuplicateGroupRow>& row,
                                                  const std::string& root);

} // namespace norvale
