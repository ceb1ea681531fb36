/*
 * Turns what the user sees, the open folder or the search matches, into a table and hands it to
 * the exporter. exportAs fixes title, file name and data at the call, then a worker builds the
 * rows from those copies. Folder rows and match rows both come from cells, so they share one
 * layout.
 */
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

// The order has to match the columns in exportAs: name, kind, readable size, plain byte count,
// files, path. A file leaves the files cell empty.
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
std::vector<std::vector<std::string>> folderRows(const SpaceListing& listing, const DiskTree& tree) {
    // A group of smaller items is spread out: 3 large items, a group of 200 and the system
    // remainder give 204 rows. The remainder is no item, so its files and path stay empty.
    std::vector<std::vector<std::string>> rows;
    for (const SpaceEntry& entry : listing.entries) {
        if (auto* item = std::get_if<DiskTree::Item>(&entry)) {
            rows.push_back(cells({*item, listing.directory}, tree));
        } else if (auto* smaller = std::get_if<SmallerItems>(&entry)) {
            for (auto each : smaller->items(tree))
                rows.push_back(cells({each, listing.directory}, tree));
        } else {
            const auto bytes = entryBytes(entry, tree);
            rows.push_back({SpaceLensTexts::systemAndUnreadable(), localized("Other"), ByteText::string(bytes),
                            std::to_string(bytes), "", ""});
        }
    }
    return rows;
}

std::vector<std::vector<std::string>> matchRows(const SpaceSearchResult& result, const DiskTree& tree) {
    std::vector<std::vector<std::string>> rows;
    // Holds the matches the search kept, which can be fewer than its totalCount.
    for (const SpaceSelection& match : result.matches)
        rows.push_back(cells(match, tree));
    return rows;
}

} // namespace

void SpaceLensSession::exportAs(ExportFormat format) {
    // A search without a result yet has nothing to export, and the open folder would be the wrong
    // table.
    if (!map() || (search.isActive() && !search.result())) return;
    const std::string section = localized("Disk Anatomy"), size = localized("Size");
    // A search covers the whole map, so it is named after the place and not the open folder.
    const std::string subject = folderName(search.isActive() ? DiskTree::root : folder());
    // The query comes from the result, as the text in the field may already be newer.
    const std::string query = search.isActive() ? "“" + search.result()->query + "” · " : "";
    ExportTable table{.title = section + " · " + query + subject + " · " + mac::shortDateAndTime(mac::now()),
                      .columns = {localized("Name"), localized("Kind"), size, bytesColumn(size), localized("Files"),
                                  localized("Path")}};
    // A folder may have hundreds of thousands of items.
    mac::start([format, table, name = TableExporter::datedName(section + " " + subject), scan = map()->scan(),
                open = folder(), found = search.isActive() ? search.result() : std::nullopt]() mutable -> mac::Task<> {
        table.rows = co_await mac::onWorker([&] {
            // The bytes the scan can't account for belong to the whole disk, so they are listed at
            // the root only.
            const auto unscanned = open == DiskTree::root ? scan.unaccountedBytes() : std::nullopt;
            return found ? matchRows(*found, *scan.tree)
                         : folderRows(buildListing(open, *scan.tree, unscanned), *scan.tree);
        });
        TableExporter::exportTable(table, format, name);
    });
}

} // namespace norvale
