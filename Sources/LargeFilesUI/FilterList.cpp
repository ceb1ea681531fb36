/*
 * Builds the list of filters from the session's totals: all files first, then a section each for
 * kind, last use and size. A row shows the bytes it stands for, with the number of files as its
 * help. Choosing a row sets the session's filter, by which the session picks the rows of the
 * table.
 */
#include "FilterList.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/FileCells.h>
#include <Text/Localized.h>
#include <Views/List.h>

namespace norvale {

namespace {

View row(const FileFilter& filter, const FilterTotals& totals) {
    return FileCells::filter(filter.title(), filter.symbol(), ByteText::string(totals.fileBytes(filter)))
        .help(localized("%lld files", totals.fileCount(filter)));
}

/// The filters of a group that hold any files.
template <class Value>
std::vector<FileFilter> filled(const FilterTotals& totals) {
    std::vector<FileFilter> filters;
    for (const Value value : mac::allCases<Value>)
        if (totals.fileCount(value) > 0) filters.push_back(value);
    return filters;
}

} // namespace

View FilterList::body(Context&) const {
    const FilterTotals& totals = session.totals;
    // Holds the session rather than this view, so that it does not depend on the view staying
    // alive.
    const auto makeRow = [&shared = session](const FileFilter& filter) { return row(filter, shared.totals); };
    // The list allows for no selection, but the session has a filter at all times: clearing the
    // selection is ignored and the last filter stays.
    const Binding<std::optional<FileFilter>> chosen([&shared = session] { return std::optional(shared.filter.get()); },
                                                    [&shared = session](std::optional<FileFilter> filter) {
                                                        if (filter) shared.filter = *filter;
                                                    });
    auto list = List<FileFilter>(chosen)
                    .accessibilityLabel(localized("Filters"))
                    .row(FileFilter(), row(FileFilter(), totals), FileFilter().title());
    const auto add = [&](const std::string& title, std::vector<FileFilter> filters) {
        // A group without files gets no header either, so an empty result leaves only the row for
        // all files.
        if (filters.empty()) return;
        list = std::move(list)
                   .header(FileCells::filterHeader(title))
                   .rows(std::move(filters), std::identity(), makeRow, &FileFilter::title);
    };
    add(localized("Kind"), filled<LargeFileKind>(totals));
    add(localized("Last Used"), filled<AgeBucket>(totals));
    add(localized("Size"), filled<SizeBucket>(totals));
    return list;
}

} // namespace norvale
