/*
 * Prepares the groups of a scan for the tables: texts, kinds and notes are worked out once when a
 * row is made. Every copy gets a number that runs on across the groups, and selections are sets of
 * these numbers. After a removal a row is replaced by a new one, whose copies keep their old
 * numbers, so selections still fit.
 */
#include "DuplicateGroupRow.h"

#include "DuplicatesTexts.h"

#include <CommonUI/FileActions.h>
#include <Files/Path.h>

#include <algorithm>
#include <numeric>

namespace norvale {

std::string DuplicateFileRow::name() const { return mac::lastComponent(file.path); }

// Needs a number for each file of the group, in the same order; with too few, `at` throws.
DuplicateGroupRow::DuplicateGroupRow(std::shared_ptr<const DuplicateGroup> itsGroup, const std::string& root,
                                     const std::vector<ItemNumber>& numbers) :
    group(std::move(itsGroup)) {
    const auto extras = group->extraCopyPaths();
    // The size of the list before the push is the place of the file, so the first one takes
    // numbers[0]. This order must stay that of the group's files, because freedBytes looks up
    // copies by their place.
    for (const DuplicateStream& stream : group->streams)
        for (const DuplicateFile& file : stream.files)
            files.push_back({.number = numbers.at(files.size()),
                             .file = file,
                             .folder = FileActions::folderBreadcrumb(file.path, root),
                             .spaceNote = DuplicatesTexts::spaceNote(file, stream),
                             .isExtra = extras.contains(file.path)});
    // The name is that of the first copy, so this has to follow the loop.
    const FileClass type = classify(name());
    kind = type.kind;
    kindTitle = title(kind);
    typeIdentifier = type.typeIdentifier;
}

bool DuplicateGroupRow::matches(const mac::TextSearch& search) const {
    return std::ranges::any_of(
        files, [&](const DuplicateFileRow& copy) { return search.isIn(copy.name()) || search.isIn(copy.folder); });
}

std::size_t DuplicateGroupRow::countIn(const ItemSelection& copies) const {
    return std::size_t(
        std::ranges::count_if(files, [&](const DuplicateFileRow& copy) { return copies.contains(copy.number); }));
}

std::int64_t DuplicateGroupRow::freedBytes(const ItemSelection& removed) const {
    // The group asks by place, the selection knows numbers; the row translates.
    return group->freedBytes([&](std::size_t place) { return removed.contains(files[place].number); });
}

DuplicateGroupRows makeRows(const std::shared_ptr<const DuplicateScan>& scan) {
    DuplicateGroupRows rows;
    ItemNumber next = 0;
    for (const DuplicateGroup& group : scan->groups) {
        // Groups of three and two copies get the numbers 0 to 2 and 3 to 4.
        std::vector<ItemNumber> numbers(group.files().size());
        std::iota(numbers.begin(), numbers.end(), next);
        next += ItemNumber(numbers.size());
        // The row shares the group with the scan.
        rows.push_back(std::make_shared<const DuplicateGroupRow>(std::shared_ptr<const DuplicateGroup>(scan, &group),
                                                                 scan->report.root, numbers));
    }
    return rows;
}

// The last copy has the highest number, so 4 means 5 copies. This holds for the rows as makeRows
// returns them, not for a filtered or sorted list.
std::size_t copyCount(const DuplicateGroupRows& found) {
    return found.empty() ? 0 : found.back()->files.back().number + 1;
}

std::shared_ptr<const DuplicateGroupRow> removing(const std::set<std::string>& paths,
                                                  const std::shared_ptr<const DuplicateGroupRow>& row,
                                                  const std::string& root) {
    std::vector<ItemNumber> rest;
    for (const DuplicateFileRow& copy : row->files)
        if (!paths.contains(copy.file.path)) rest.push_back(copy.number);
    // Nothing was taken out, so the caller gets the same pointer and can tell that the row is
    // unchanged.
    if (rest.size() == row->files.size()) return row;
    auto group = row->group->removing(paths);
    if (!group) return nullptr;
    // The texts and the extras are worked out anew, since a note or the choice of extras may
    // depend on the copies that are left.
    return std::make_shared<const DuplicateGroupRow>(std::make_shared<const DuplicateGroup>(std::move(*group)), root,
                                                     rest);
}

} // namespace norvale
