#include "SpaceOutline.h"

#include "MapMenu.h"
#include "SpaceOutlineCells.h"

#include <CommonUI/FileActions.h>
#include <Text/Localized.h>
#include <Views/Outline.h>

namespace norvale {

namespace {

using Rows = std::set<SpaceRow>;
/// For the items of a menu: hundreds of thousands may be selected.
using SharedRows = std::shared_ptr<const Rows>;

bool canCheck(const SpaceLensSession& session, const SpaceSelection& item) {
    return !session.isMarked(item) && !session.map()->lock(item);
}

/// Each row is looked at only when its turn has come.
template <class IsMeant>
void addMarkItem(std::vector<MenuItem>& items, SpaceLensSession& session, const SharedRows& rows, bool isOn,
                 IsMeant isMeant) {
    auto isOne = [isMeant](const SpaceRow& row) { return row.selection() && isMeant(*row.selection()); };
    if (std::ranges::none_of(*rows, isOne)) return;
    items.push_back({isOn ? localized("Check for Removal") : localized("Uncheck"), [&session, rows, isOne, isOn] {
                         for (const SpaceRow& row : *rows)
                             if (isOne(row)) session.setMarked(*row.selection(), isOn);
                     }});
}

std::vector<MenuItem> markItems(SpaceLensSession& session, const SharedRows& rows) {
    std::vector<MenuItem> items;
    addMarkItem(items, session, rows, true, [&session](const SpaceSelection& item) { return canCheck(session, item); });
    addMarkItem(items, session, rows, false,
                [&session](const SpaceSelection& item) { return session.marks().contains(item); });
    if (!items.empty()) items.push_back(MenuItem::separator());
    return items;
}

std::vector<MenuItem> pathItems(SpaceLensSession& session, const SharedRows& rows) {
    const auto count = std::ranges::count_if(*rows, [](const SpaceRow& row) { return row.selection().has_value(); });
    if (count == 0) return {};
    return {
        {localized("Show in Finder"), [&session, rows] { FileActions::reveal(session.paths(*rows)); }},
        {localized("Quick Look"), [&session, rows] { session.quickLook(*rows); }},
        {count == 1 ? localized("Copy Path") : localized("Copy Paths"), [&session, rows] { session.copyPaths(*rows); }},
        MenuItem::separator()};
}

std::vector<MenuItem> contextMenu(SpaceLensSession& session, const Rows& rows) {
    std::vector<MenuItem> items;
    if (!session.map()) return items;
    if (rows.size() == 1 && rows.begin()->kind == SpaceRow::Kind::directory && session.map()->canOpen(*rows.begin()))
        items.push_back({localized("Open"), [&session, row = *rows.begin()] { session.activate(row); }});
    const auto shared = std::make_shared<const Rows>(rows);
    items.push_back(MenuItem::group(markItems(session, shared)));
    items.push_back(MenuItem::group(pathItems(session, shared)));
    for (ExportFormat format : ExportFormat::tableFormats)
        items.push_back(
            {localized("Export This Folder as %@…", format.label()), [&session, format] { session.exportAs(format); }});
    return mapMenu(session, std::move(items));
}

RowActions<SpaceRow> actions(SpaceLensSession& session) {
    return {.contextMenu = [&session](const Rows& rows) { return contextMenu(session, rows); },
            .primary =
                [&session](const Rows& rows) {
                    if (rows.size() == 1) session.activate(*rows.begin());
                },
            .preview = [&session](const Rows& rows) { session.quickLook(rows); }};
}

/// A cell of a map that was just replaced stays empty until the outline follows.
template <class Make>
auto cellOf(SpaceLensSession& session, Make make) {
    return [&session, make, map = session.map()](const SpaceRow& row) {
        return session.map() == map ? make(session, row) : View();
    };
}

} // namespace

View SpaceOutline::body(Context&) const {
    if (!session.map()) return {};
    auto& shared = session;
    const Binding<Rows> open([&shared] { return shared.openRows(); },
                             [&shared](Rows rows) { shared.setOpenRows(std::move(rows)); });
    const Binding<Point> place([&shared] { return shared.scrollPlace; },
                               [&shared](Point at) { shared.scrollPlace = at; });
    auto children = [&shared, map = session.map()](const SpaceRow& row) {
        return shared.map() == map ? map->children(row) : nullptr;
    };
    return Outline<SpaceRow, SpaceRow>(session.map()->folder(session.folder()).rows, std::identity(), children, open,
                                       session.selectedRows)
        .column({.width = 24, .help = localized("Check items to move them to the Trash")},
                cellOf(shared, SpaceOutlineCells::mark))
        .column({.title = localized("Name"), .minWidth = 160, .idealWidth = 260},
                cellOf(shared, SpaceOutlineCells::name))
        .column({.title = localized("Size"), .minWidth = 130, .idealWidth = 180, .grows = false},
                cellOf(shared, SpaceOutlineCells::size))
        .column({.title = localized("Files"),
                 .minWidth = 60,
                 .idealWidth = 80,
                 .alignment = HorizontalAlignment::trailing,
                 .grows = false},
                cellOf(shared, SpaceOutlineCells::files))
        .opening(1)
        .accessibilityLabel(localized("Files and Folders"))
        .named([&shared](const SpaceRow& row) {
            const auto item = row.selection();
            return item && shared.map() ? shared.map()->tree().itemName(item->item) : std::string();
        })
        .scrolling({.place = place})
        .actions(actions(session));
}

} // namespace norvale
