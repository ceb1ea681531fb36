/*
 * Shows the filters beside the groups: one row for all groups and one for each kind that occurs,
 * with their numbers. The counts come from the totals of the session, and the chosen filter is
 * read from and written to the session.
 */
#include "SimilarKindList.h"

#include "SimilarImagesTexts.h"

#include <CommonUI/FileCells.h>
#include <Text/Localized.h>
#include <Views/List.h>

namespace norvale {

static View row(const std::string& title, std::string_view symbol, std::size_t count, const std::string& help) {
    return FileCells::filter(title, symbol, std::to_string(count)).help(help);
}

View SimilarKindList::body(Context&) const {
    const auto& totals = *session.totals;
    const Binding<SimilarFilter> chosen([&shared = session] { return shared.filter(); },
                                        [&shared = session](SimilarFilter filter) { shared.setFilter(filter); });
    // The first row stands for the empty filter and stays even when its count is zero.
    auto list = List<SimilarFilter>(RowChoice<SimilarFilter>(chosen))
                    .accessibilityLabel(localized("Filters"))
                    .row({}, row(localized("All"), "tray.full", totals.groups, localized("All groups")), "All")
                    .header(FileCells::filterHeader(localized("Kind")));
    // The order here is the order on screen, and a new kind must be added by hand. Kinds without
    // groups are left out: counts of 4, 0 and 2 give two rows.
    for (const auto kind : {SimilarGroupKind::similarShots, SimilarGroupKind::samePhoto, SimilarGroupKind::documents}) {
        const auto title = SimilarImagesTexts::title(kind);
        if (const auto count = totals.count(kind))
            list = std::move(list).row(
                kind, row(title, SimilarImagesTexts::symbol(kind), count, SimilarImagesTexts::detail(kind)), title);
    }
    return list;
}

} // namespace norvale
