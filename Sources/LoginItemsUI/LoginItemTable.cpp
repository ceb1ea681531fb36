/*
 * Shows the session's rows as a table with two sections, one for apps opened at login and one for
 * background items. The session has already filtered and sorted the rows; the table hands it the
 * selection and sort order to keep, and the rows follow from those. Cells read a row and the
 * session, and the context menu turns selected row ids into calls to the session. When neither
 * section has rows, a message lies over the table.
 */
#include "LoginItemTable.h"

#include "LoginItemSwitch.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/ContentUnavailable.h>
#include <Views/FileIcons.h>
#include <Views/Table.h>

namespace norvale {

namespace {

using IDs = LoginItemsSession::IDs;
using Section = TableSection<LoginItemRow>;

// The tooltip repeats the whole text, since a narrow column cuts it to one line.
View textCell(const std::string& text) { return Text(text).lineLimit(1).foreground(Theme::textSecondary).help(text); }

// Long names lose their middle, so start and end stay readable. The tooltip prefers the label and
// falls back to the name.
View nameCell(const LoginItemsSession& session, const LoginItem& item) {
    return HStack{{.spacing = 8},
                  (item.application ? fileIcon(*item.application) : executableIcon()).frame(20, 20),
                  Text(item.name).lineLimit(1).truncation(Truncation::middle),
                  when(session.isNew(item), [] { return NewBadge{}; })}
        .help(item.label.value_or(item.name));
}

struct StatusCell {
    LoginItemRow row;

    // Running is checked before the state, so an item that is off but still runs gets the success
    // color. The palette color is left for items that are on and not running; the rest are muted.
    Color dotColor(Context& context) const {
        if (row.item.isRunning) return Theme::success;
        return row.item.state == LoginItemState::on ? context[modulePalette].start : Theme::textMuted;
    }
    View body(Context& context) const {
        // A broken item gets the triangle in place of the dot, even if it is on or running. The
        // status text beside it is shown either way.
        const View mark = row.item.isBroken ? Symbol("exclamationmark.triangle.fill").foreground(Theme::caution)
                                            : Circle().fill(dotColor(context)).frame(8, 8);
        return HStack{{.spacing = 6}, mark, Text(row.statusText()).lineLimit(1)}.help(row.statusHelp());
    }
};

// Builds the menu for the given row ids. The actions capture a copy of the ids, because they run
// after this function has returned.
std::vector<MenuItem> contextMenu(LoginItemsSession& session, const IDs& ids) {
    std::vector<MenuItem> items;
    if (!ids.empty()) {
        items.push_back(
            {.title = localized("Show in Finder"), .action = [&session, ids] { session.showInFinder(ids); }});
        // Offered if at least one of the rows has a program to show; the action skips the others.
        // Removing from the list works the same way below.
        if (session.canShowProgram(ids))
            items.push_back({.title = localized("Show Program in Finder"),
                             .action = [&session, ids] { session.showProgramInFinder(ids); }});
        items.push_back({.title = ids.size() == 1 ? localized("Copy Path") : localized("Copy Paths"),
                         .action = [&session, ids] { session.copyPaths(ids); }});
        if (session.canRemoveFromList(ids))
            items.push_back(
                {.title = localized("Remove from List"), .action = [&session, ids] { session.removeFromList(ids); }});
        items.push_back(MenuItem::separator());
    }
    // Export stays in the menu without a selection, as exportAs takes empty ids for all rows
    // shown.
    items.push_back(exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, !ids.empty(),
                                    [&session, ids](ExportFormat format) { session.exportAs(ids, format); }));
    return items;
}

View nothingToShow(const LoginItemsSession& session) {
    // The search is checked first: with a search text, an empty list doesn't mean that nothing
    // starts by itself.
    if (!session.searchText->empty()) return ContentUnavailable::search(session.searchText);
    return ContentUnavailable(localized("No Login Items"), "power", localized("Nothing starts by itself on this Mac."));
}

} // namespace

View LoginItemTable::body(Context&) const {
    // The callbacks capture the session through this reference. Naming the member in them would
    // capture this view instead, which may be gone when they run.
    auto& shared = session;
    // The sort keys have to match those in the session's shownRows, which does the sorting.
    const auto textColumn = [](std::string title, std::string key, double least, double ideal) {
        return TableColumn{
            .title = localized(title), .minWidth = least, .idealWidth = ideal, .sortKey = std::move(key)};
    };
    // The first column grows from 36 to 88 once the scan holds a remove-only item, because such
    // items have a button with text where others have a switch or lock.
    return View(Table<LoginItemRow, std::string>(std::vector<Section>{{localized("Open at Login"), session.rows(false)},
                                                                      {localized("Background"), session.rows(true)}},
                                                 &LoginItemRow::id, session.selection)
                    .column({.width = session.hasRemoveOnlyItems() ? 88 : 36},
                            [&shared](const LoginItemRow& row) { return LoginItemSwitch{shared, row.item}; })
                    .column(textColumn("Name", "name", 160, 220),
                            [&shared](const LoginItemRow& row) { return nameCell(shared, row.item); })
                    .column(textColumn("Developer", "developer", 90, 130),
                            [](const LoginItemRow& row) { return textCell(row.developer()); })
                    .column(textColumn("Type", "type", 90, 120),
                            [](const LoginItemRow& row) { return textCell(row.kindText()); })
                    .column(textColumn("Starts", "starts", 90, 150),
                            [](const LoginItemRow& row) { return textCell(row.startsText()); })
                    .column(textColumn("Status", "status", 126, 126),
                            [](const LoginItemRow& row) { return StatusCell{row}; })
                    .accessibilityLabel(localized("Login Items"))
                    .sorted(session.sortOrder)
                    .actions({.contextMenu = [&shared](const IDs& ids) { return contextMenu(shared, ids); },
                              .primary = [&shared](const IDs& ids) { shared.showInFinder(ids); }}))
        .overlay(when(!session.hasVisibleRows(), [&] { return nothingToShow(session); }));
}

} // namespace norvale
