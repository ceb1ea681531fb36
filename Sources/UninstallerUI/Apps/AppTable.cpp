/*
 * Shows the installed apps as a sortable table with a checkbox, name, version, source, last use
 * and size, and a context menu to reveal or export them. Rows, sort order and selection live in
 * the session's UninstallerLists. The checkbox works on AppChoices instead, so highlighting a row
 * and marking an app for removal are two separate things.
 */
#include "AppTable.h"

#include "RelatedRow.h"
#include "UninstallerTables.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/Theme.h>
#include <Text/Dates.h>
#include <Text/Localized.h>
#include <Views/Table.h>

namespace norvale {
namespace {

// Leaves 8 around the 22 high icon of the name cell.
constexpr double rowHeight = 30;
// The least widths are such that all columns can be seen in the smallest window.

struct AppNameCell {
    const InstalledApp& app;

    View body(Context&) const {
        return HStack{{.spacing = 8}, fileIcon(app.path()).frame(22, 22), Text(app.name).lineLimit(1)};
    }
};

// Spins while the size is unknown. An app measured at 0 bytes has a value and so gets a text, not
// the spinner.
struct SizeCell {
    std::optional<std::int64_t> size;

    View body(Context&) const {
        return size ? Text(ByteText::string(*size)).monospacedDigits().lineLimit(1) : View(Spinner(10));
    }
};

View secondary(const std::string& text) { return Text(text).foreground(Theme::textSecondary).lineLimit(1); }

// Builds the menu for the given paths. Without paths, revealing and its separator are left out,
// while the export entry remains and is told that nothing is selected. The actions run after this
// function has returned, so they hold their own copy of the paths; the session is held by
// reference and must outlive the menu.
std::vector<MenuItem> menuItems(UninstallerSession& session, const UninstallerLists::Keys& paths) {
    std::vector<MenuItem> items;
    if (!paths.empty()) {
        items.push_back({localized("Show in Finder"), [paths] { FileActions::reveal(paths); }});
        items.push_back(MenuItem::separator());
    }
    items.push_back(
        exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, !paths.empty(), [&session, paths](ExportFormat format) {
            UninstallerTables::exportApps(session, format, paths);
        }));
    return items;
}

} // namespace

View AppTable::body(Context&) const {
    UninstallerLists& lists = session.lists;
    // A reference to the shared list, not a copy. The size in a row is the one stored there, so a
    // finished measurement shows once the list has a new row for it.
    const auto& rows = *lists.apps;
    // Columns with a sort key can order the table through appOrder; the checkbox and the version
    // have none. A missing version or date of last use shows a dash, unlike a missing size, which
    // is still expected to come.
    const View table =
        Table<AppRow, std::string>(rows, &AppRow::id, lists.selectedApps)
            .column({.title = "", .width = 22},
                    [&choices = session.appChoices](const AppRow& row) { return AppMarkToggle{choices, row.app}; })
            .column({.title = localized("Name"), .minWidth = 100, .idealWidth = 260, .sortKey = AppRow::byName},
                    [](const AppRow& row) { return AppNameCell{row.app}; })
            .column({.title = localized("Version"), .minWidth = 46, .idealWidth = 80, .grows = false},
                    [](const AppRow& row) { return secondary(row.app.version.value_or("–")); })
            .column({.title = localized("Source"),
                     .minWidth = 64,
                     .idealWidth = 80,
                     .sortKey = AppRow::bySource,
                     .grows = false},
                    [](const AppRow& row) { return secondary(displayName(row.app.source)); })
            .column({.title = localized("Last Opened"),
                     .minWidth = 84,
                     .idealWidth = 100,
                     .sortKey = AppRow::byLastOpened,
                     .grows = false},
                    [](const AppRow& row) { return secondary(row.app.lastUsed ? shortDate(*row.app.lastUsed) : "–"); })
            .column({.title = localized("Size"),
                     .minWidth = 60,
                     .idealWidth = 80,
                     .sortKey = AppRow::bySize,
                     .grows = false},
                    [](const AppRow& row) { return SizeCell{row.size}; })
            .accessibilityLabel(localized("Apps"))
            .sorted(lists.appOrder)
            .rowHeight(rowHeight)
            .actions({.contextMenu = [&owner = session](const auto& paths) { return menuItems(owner, paths); }});
    return table.overlay(when(rows.empty(), [&] { return ContentUnavailable::search(*lists.searchText); }));
}

} // namespace norvale
