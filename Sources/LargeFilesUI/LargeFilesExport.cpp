/*
 * Turns rows into a table of texts for saving, under a title that tells the place, the minimum
 * size and the time of the export.
 */
#include "LargeFilesExport.h"

#include "LargeFilesTexts.h"

#include <CommonUI/ByteText.h>
#include <TableExport/TableText.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

#include <fmt/format.h>

namespace norvale {

using mac::localized;

ExportTable largeFilesTable(const LargeFileRows& rows, const std::string& place, std::int64_t minimumSize) {
    // Seven headers, in the order in which the cells of each row are added below; a change to one
    // needs the same change to the other.
    ExportTable table{fmt::format("{} · {} · {}: {} · {}", localized("Big & Forgotten"), place,
                                  localized("Larger than"), ByteText::string(minimumSize),
                                  mac::shortDateAndTime(mac::now())),
                      {localized("Name"), localized("Path"), localized("Kind"), localized("Last Used"),
                       localized("Last Used From"), localized("Size"), bytesColumn(localized("Size"))},
                      {}};
    for (const auto& row : rows) {
        // An unknown last use leaves its two cells empty rather than out, so that the sizes stay
        // in their columns.
        const auto& use = row->file.lastUse;
        table.rows.push_back({row->name(), row->file.path, row->kindTitle(), use ? dateCell(use->date) : "",
                              use ? LargeFilesTexts::title(use->source) : "", ByteText::string(row->size()),
                              std::to_string(row->size())});
    }
    return table;
}

} // namespace norvale
