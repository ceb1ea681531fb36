/*
 * Flattens groups of copies into a table of texts, with a title that names the place, the size
 * limit and the time of the export. Rows follow the order of the groups passed in, so the caller's
 * sorting and filtering carry over.
 */
#include "DuplicatesExport.h"

#include <CommonUI/ByteText.h>
#include <TableExport/TableText.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

#include <fmt/format.h>

namespace norvale {

using mac::localized;

ExportTable duplicatesTable(const DuplicateGroupRows& groups, const std::string& place, std::int64_t minimumSize) {
    ExportTable table{fmt::format("{} · {} · {}: {} · {}", localized("Duplicates"), place, localized("Larger than"),
                                  ByteText::string(minimumSize), mac::shortDateAndTime(mac::now())),
                      {localized("Group"), localized("Name"), localized("Path"), localized("Kind"),
                       localized("Modified"), localized("Size"), bytesColumn(localized("Size")),
                       bytesColumn(localized("Group Can Free"))},
                      {}};
    for (std::size_t number = 0; number < groups.size(); ++number) {
        const DuplicateGroupRow& group = *groups[number];
        for (const DuplicateFileRow& copy : group.files) {
            const auto& modified = copy.file.modificationDate;
            // The cells must keep the order of the column titles above. What the group can free is
            // repeated for each of its copies, so adding up that column counts it more than once.
            table.rows.push_back({std::to_string(number + 1), copy.name(), copy.file.path, group.kindTitle,
                                  modified ? dateCell(*modified) : "", ByteText::string(group.size()),
                                  std::to_string(group.size()), std::to_string(group.reclaimableBytes())});
        }
    }
    return table;
}

} // namespace norvale
