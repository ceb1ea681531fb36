#include "SpaceLensSession.h"

#include <CommonUI/ByteText.h>
#include <SectionKit/TableExporter.h>
#include <TableExport/TableText.h>
#include <Text/Dates.h>
#include <Text/Localized.h>

#include "SpaceLensTexts.h"

namespace norvale {

using mac::localized;

namespace {

std::string kind(const SpaceSelection& item, const DiskTree& tree) {
    const auto* folder = item.directory();
    if (!folder) return localized("File");
    return SpaceNavigation::isPackage(*folder, tree) ? localized("Package") : localized("Folder");
}

std::vector<std::string> cells(const SpaceSelection& item, const DiskTree& tree) {
    const auto bytes = tree.itemAllocatedBytes(item.item);
    const auto* folder = item.directory();
    return {tree.itemName(item.item),
            kind(item, tree),
            ByteText::string(bytes),
            std::to_string(bytes),
            folder ? std::to_string(tree.directoryTotals(*folder).fileCount) : "",
            item.path(tree)};
}

/// The open folder as it is listed, its smaller items one by one.
std::vector<std::vector<std::string>> folderRows(const SpaceMap& map, DiskTree::Directory folder) {
    std::vector<std::vector<std::string>> rows;
    for (const SpaceRow& row : *map.folder(folder).rows) {
        if (auto item = row.selection()) {
            rows.push_back(cells(*item, map.tree()));
        } else if (row.kind == SpaceRow::Kind::smaller) {
            for (auto each : map.folder(folder).smaller->items(map.tree()))
                rows.push_back(cells({each, folder}, map.tree()));
        } else {
            const auto bytes = map.bytes(row);
            rows.push_back({SpaceLensTexts::systemAndUnreadable(), localized("Other"), ByteText::string(bytes),
                            std::to_string(bytes), "", ""});
        }
    }
    return rows;
}

} // namespace

void SpaceLensSession::exportAs(ExportFormat format) const {
    if (!map() || (search.isActive() && !search.result())) return;
    const std::string section = localized("Disk Anatomy");
    const std::string size = localized("Size");
    ExportTable table{.columns = {localized("Name"), localized("Kind"), size, bytesColumn(size), localized("Files"),
                                  localized("Path")}};
    std::string subject = folderName(search.isActive() ? DiskTree::root : folder());
    table.title = section + " · ";
    if (search.isActive()) {
        table.title += "“" + search.result()->query + "” · ";
        for (const SpaceSelection& match : search.result()->matches)
            table.rows.push_back(cells(match, map()->tree()));
    } else {
        table.rows = folderRows(*map(), folder());
    }
    table.title += subject + " · " + mac::shortDateAndTime(mac::now());
    TableExporter::exportTable(table, format, TableExporter::datedName(section + " " + subject));
}

} // namespace norvale
