#include "ReviewExport.h"

#include <CommonUI/ByteText.h>
#include <Data/CaseNames.h>
#include <TableExport/TableText.h>
#include <Text/Localized.h>

namespace norvale {

using mac::localized;

ExportTable reviewTable(const CleanupFindings& findings, const ItemSelection& selection, mac::Date now) {
    ExportTable table{
        .title = localized("Cleanup") + " · " + dateTimeCell(now),
        .columns = {localized("Category"), localized("Group"), localized("App"), localized("Risk"), localized("Name"),
                    localized("Path"), localized("Frees"), bytesColumn(localized("Frees")),
                    bytesColumn(localized("On Disk")), localized("Selected")},
    };
    for (const ReviewCategory& category : findings.categories()) {
        for (const ReviewSection& section : category.sections) {
            const CleanupRule& rule = section.group->rule;
            for (ItemNumber number : *section.items) {
                const CleanupItem& item = findings.item(number);
                table.rows.push_back({
                    category.title,
                    rule.title,
                    findings.owner(number)->name,
                    localized(mac::caseName(rule.risk)),
                    item.name,
                    item.path,
                    ByteText::string(item.freedBytes),
                    std::to_string(item.freedBytes),
                    std::to_string(item.totals.allocatedBytes),
                    yesNoCell(selection.contains(number)),
                });
            }
        }
    }
    return table;
}

} // namespace norvale
