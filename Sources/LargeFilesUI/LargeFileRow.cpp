/*
 * Turns a finished scan into table rows whose text columns are ranked in advance, so that sorting
 * later compares integers. The rows are numbered, then ranked in place, and only then moved into
 * shared constant objects.
 */
#include "LargeFileRow.h"

#include <CommonUI/FileActions.h>
#include <Text/Compare.h>

#include <numeric>

namespace norvale {

/// Equal texts have the same rank, so that the next column decides.
static void rank(std::vector<LargeFileRow>& rows, auto text, std::uint32_t LargeFileRow::* rankOfRow) {
    std::vector<std::pair<std::string, ItemNumber>> order;
    for (const LargeFileRow& row : rows)
        order.emplace_back(mac::finderSortKey(std::invoke(text, row)), row.number);
    std::ranges::sort(order);
    std::uint32_t rank = 0;
    for (std::size_t i = 0; i < order.size(); ++i) {
        // The rank rises only where the sort key changes: the keys a, a, b get 0, 0, 1.
        if (i > 0 && order[i].first != order[i - 1].first) ++rank;
        rows[order[i].second].*rankOfRow = rank;
    }
}

LargeFileRows makeRows(const LargeFileScan& scan) {
    std::vector<LargeFileRow> rows;
    // A row's number is its index here, by which the ranking finds the row again after sorting.
    for (const LargeFile& file : scan.files)
        rows.push_back({.number = ItemNumber(rows.size()),
                        .file = file,
                        .folder = FileActions::folderBreadcrumb(file.path, scan.report.root)});
    rank(rows, &LargeFileRow::name, &LargeFileRow::nameRank);
    rank(rows, &LargeFileRow::folder, &LargeFileRow::folderRank);
    rank(rows, &LargeFileRow::kindTitle, &LargeFileRow::kindRank);
    LargeFileRows shared;
    for (LargeFileRow& row : rows)
        shared.push_back(std::make_shared<const LargeFileRow>(std::move(row)));
    return shared;
}

} // namespace norvale
