#include "SpaceOutline.h"

#include "SpaceOutlineCells.h"

#include <CommonUI/FileActions.h>
#include <Text/Localized.h>
#include <Views/Outline.h>

namespace norvale {

namespace {

using Rows = std::set<SpaceRow>;

std::vector<MenuItem> markItems(SpaceLensSession& session, const Rows& rows) {
    std::vector<SpaceSelection> toCheck, toUncheck;
    for (const SpaceRow& row : rows) {
        const auto item = row.selection();
        if (!item) continue;
        if (session.marks().contains(*item)) toUncheck.push_back(*item);
        if (!session.isMarked(*item) && !session.map()->lock(*item)) toCheck.push_back(*item);
    }
    auto set = [&session](const std::vector<SpaceSelection>& items, bool isOn) {
        return [&session, items, isOn] {
            for (const SpaceSelection& item : items)
                session.setMarked(item, isOn);
        };
    };
    std::vector<MenuItem> items;
    if (!toCheck.empty()) items.push_back({localized("Check for Removal"), set(toCheck, true)});
    if (!toUncheck.empty()) items.push_back({localized("Uncheck"), set(toUncheck, false)});
    if (!items.empty()) items.push_back(MenuItem::separator());
    return items;
}

std::vector<MenuItem> pathItems(SpaceLensSession& session, const Rows& rows) {
    const auto paths = session.paths(rows);
    if (paths.empty()) return {};
    return {{localized("Show in Finder"), [paths] { FileActions::reveal(paths); }},
            {localized("Quick Look"), [&session, path = *paths.begin()] { session.quickLookPath = path; }},
            {paths.size() == 1 ? localized("Copy Path") : localized("Copy Paths"),
             [paths] { FileActions::copyPaths(paths); }},
            MenuItem::separator()};
}

std::vector<MenuItem> contextMenu(SpaceLensSession& session, const Rows& rows) {
    std::vector<MenuItem> items;
    if (!session.map()) return items;
    if (rows.size() == 1 && rows.begin()->kind == SpaceRow::Kind::directory && session.map()->canOpen(*rows.begin()))
        items.push_back({localized("Open"), [&session, row = *rows.begin()] { session.activate(row); }});
    items.push_back(MenuItem::group(markItems(session, rows)));
    items.push_back(MenuItem::group(pathItems(session, rows)));
    for (ExportFormat format : ExportFormat::tableFormats)
        items.push_back(
            {localized("Export This Folder as %@…", format.label()), [&session, format] { session.exportAs(format); }});
    return items;
}

RowActions<SpaceRow> actions(SpaceLensSession& session) {
    return {.contextMenu = [&session](const Rows& rows) { return contextMenu(session, rows); },
            .primary =
                [&session](const Rows& rows) {
                    if (rows.size() == 1) session.activate(*rows.begin());
                },
            .preview =
                [&session](const Rows& rows) {
                    const auto paths = session.paths(rows);
                    if (!paths.empty()) session.quickLookPath = *paths.begin();
                }};
}

} // namespace

View SpaceOutline::body(Context&) const {
    if (!session.map()) return {};
    auto& shared = session;
    const Binding<Rows> open([&shared] { return shared.openRows(); },
                             [&shared](Rows rows) { shared.setOpenRows(std::move(rows)); });
    const Binding<Point> place([&shared] { return shared.scrollPlace; },
                               [&shared](Point at) { shared.scrollPlace = at; });
    auto children = [&shared](const SpaceRow& row) { return shared.map() ? shared.map()->children(row) : nullptr; };
    return Outline<SpaceRow, SpaceRow>(session.map()->folder(session.folder()).rows, std::identity(), children, open,
                                       session.selectedRows)
        .column({.width = 24, .help = localized("Check items to move them to the Trash")},
                [&shared](const SpaceRow& row) { return SpaceOutlineCells::mark(shared, row); })
        .column({.title = localized("Name"), .minWidth = 160, .idealWidth = 260},
                [&shared](const SpaceRow& row) { return SpaceOutlineCells::name(shared, row); })
        .column({.title = localized("Size"), .minWidth = 130, .idealWidth = 180, .grows = false},
                [&shared](const SpaceRow& row) { return SpaceOutlineCells::size(shared, row); })
        .column({.title = localized("Files"),
                 .minWidth = 60,
                 .idealWidth = 80,
                 .alignment = HorizontalAlignment::trailing,
                 .grows = false},
                [&shared](const SpaceRow& row) { return SpaceOutlineCells::files(shared, row); })
        .opening(1)
        .named([&shared](const SpaceRow& row) {
            const auto item = row.selection();
            return item && shared.map() ? shared.map()->tree().itemName(item->item) : std::string();
        })
        .scrolling({.place = place})
        .actions(actions(session));
}

} // namespace norvale
