/*
 * Builds the list of filters from the session's totals, one row with title, symbol and freeable
 * size for each entry. The choice is bound to the session, so picking a row goes through
 * setFilter(), which also selects a group anew.
 */
#include "DuplicateKindList.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/FileCells.h>
#include <Text/Localized.h>
#include <Views/List.h>

namespace norvale {

namespace {

std::string titleOf(const DuplicateFilter& filter) { return filter ? title(*filter) : localized("All Files"); }

View row(const DuplicateFilter& filter, const DuplicatesSession::Total& total) {
    return FileCells::filter(titleOf(filter), filter ? symbol(*filter) : "tray.full", ByteText::string(total.bytes))
        .help(localized("%lld groups", total.groups));
}

} // namespace

View DuplicateKindList::body(Context&) const {
    auto& shared = session;
    const Binding<DuplicateFilter> chosen([&shared] { return shared.filter(); },
                                          [&shared](DuplicateFilter filter) { shared.setFilter(filter); });
    auto list = List<DuplicateFilter>(RowChoice<DuplicateFilter>(chosen)).accessibilityLabel(localized("Filters"));
    for (const auto& [filter, total] : *session.totals) {
        list = std::move(list).row(filter, row(filter, total), titleOf(filter));
        // An empty optional compares less than one with a value, so the map gives the row for all
        // files first and the heading is added right after it.
        if (!filter) list = std::move(list).header(FileCells::filterHeader(localized("Kind")));
    }
    return list;
}

} // namespace norvale
