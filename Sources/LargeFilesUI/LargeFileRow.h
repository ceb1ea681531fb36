#pragma once

#include <LargeFilesKit/LargeFile.h>
#include <SectionKit/ItemList.h>

#include <memory>
#include <string>
#include <vector>

namespace norvale {

/// A found file as the table shows it.
struct LargeFileRow {
    ItemNumber number = 0; ///< its place among the found files
    LargeFile file;
    std::string folder; ///< "Movies › Holidays", empty right in the place that was searched
    std::uint32_t nameRank = 0, folderRank = 0, kindRank = 0; ///< in the Finder's order: comparing texts takes long

    std::string name() const { return file.name(); }
    std::string kindTitle() const { return title(file.kind); }
    mac::Date lastUsedDate() const { return file.lastUse ? file.lastUse->date : mac::Date::max(); }
    std::int64_t size() const { return file.allocatedSize; }
};

/// Shared, so that filtering and sorting tens of thousands moves no texts.
using LargeFileRows = std::vector<std::shared_ptr<const LargeFileRow>>;

/// Takes long with many files: for workers.
LargeFileRows makeRows(const LargeFileScan& scan);

} // namespace norvale
