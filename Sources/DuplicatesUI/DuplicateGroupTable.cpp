/*
 * Shows the visible groups as a table that can be sorted, with one group selected at a time. The
 * rows, the order, the selection and the marks live in the session; the cells read from it and the
 * menu calls back into it. Menu and preview get the IDs of groups and look up the rows for them
 * among those that are visible.
 */
#include "DuplicateGroupTable.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/FileCells.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/Table.h>

namespace norvale {

namespace {

using Row = DuplicateGroupRows::value_type;

// Goes through the visible rows, so the result has their order, and IDs that the filter hides or
// that are gone are left out. Only pointers are copied.
DuplicateGroupRows groupsWith(const std::set<std::string>& ids, const DuplicatesSession& session) {
    DuplicateGroupRows groups;
    std::ranges::copy_if(session.visibleRows.get(), std::back_inserter(groups),
                         [&](const Row& row) { return ids.contains(row->id()); });
    return groups;
}

// Takes every copy of the groups, also locked ones and those that stay, so it suits showing and
// copying paths but not removing.
std::set<std::string> pathsOf(const DuplicateGroupRows& groups) {
    std::set<std::string> paths;
    for (const Row& row : groups)
        for (const DuplicateFileRow& copy : row->files)
            paths.insert(copy.file.path);
    return paths;
}

// Without a visible group under the pointer just the export is offered. The session is held by
// reference and must outlive the menu.
std::vector<MenuItem> contextMenu(DuplicatesSession& session, const std::set<std::string>& ids) {
    std::vector<MenuItem> items;
    // The paths are fixed when the menu opens and shared by the actions that use them. Checking
    // and unchecking look their groups up again when chosen.
    const auto paths = std::make_shared<const std::set<std::string>>(pathsOf(groupsWith(ids, session)));
    if (!paths->empty()) {
        // The groups may go while the menu is open: their disk can be ejected.
        items = {
            {.title = localized("Check Extra Copies"),
             .action = [&session, ids] { session.selectExtras(groupsWith(ids, session)); }},
            {.title = localized("Uncheck"), .action = [&session, ids] { session.unmark(groupsWith(ids, session)); }},
            MenuItem::separator(),
            {.title = localized("Show All Copies in Finder"), .action = [paths] { FileActions::reveal(*paths); }},
            {.title = localized("Copy Paths"), .action = [paths] { FileActions::copyPaths(*paths); }},
            MenuItem::separator()};
    }
    // Stands outside of the condition because the export is left to the session and doesn't depend
    // on the clicked groups.
    items.push_back(exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, false,
                                    [&session](ExportFormat format) { session.exportAs(format); }));
    return items;
}

// A muted dash instead of 0 lets the groups with checked copies stand out.
View checkedCell(std::size_t count) {
    return Text(count == 0 ? "–" : std::to_string(count))
        .monospacedDigits()
        .foreground(count == 0 ? Theme::textMuted : Theme::textPrimary);
}

// Digits of equal width keep the figures of a column in line.
View bytesCell(std::int64_t bytes) { return Text(ByteText::string(bytes)).monospacedDigits().lineLimit(1); }

// What the columns with numbers have in common: they are aligned at the trailing edge and don't
// grow, so that spare width goes to the name.
TableColumn figures(std::string title, double minWidth, double idealWidth, std::string sortKey) {
    return {.title = std::move(title),
            .minWidth = minWidth,
            .idealWidth = idealWidth,
            .sortKey = std::move(sortKey),
            .alignment = HorizontalAlignment::trailing,
            .grows = false};
}

} // namespace

View DuplicateGroupTable::body(Context&) const {
    // Captured in place of the member, so that the closures hold the session and not this view.
    auto& shared = session;
    // Nothing is stored here: a click goes through selectGroup, so the session can do what belongs
    // to a change of group, and an empty value means that none is selected.
    const Binding<std::optional<std::string>> chosen([&shared] { return shared.selectedGroupID(); },
                                                     [&shared](auto id) { shared.selectGroup(std::move(id)); });
    // Rows are known by the ID of their group, returned as a reference into the row. When no row
    // is visible, the overlay at the end shows the search text over the empty table.
    return View(Table<Row, std::string>(
                    session.visibleRows, [](const Row& row) -> auto& { return row->id(); }, chosen)
                    .column({.title = localized("Name"), .minWidth = 125, .idealWidth = 340, .sortKey = "name"},
                            [](const Row& row) { return FileCells::name(row->typeIdentifier, row->name()); })
                    .column({.title = localized("Kind"),
                             .minWidth = 70,
                             .idealWidth = 90,
                             .sortKey = "kind",
                             .grows = false},
                            [](const Row& row) { return FileCells::secondary(row->kindTitle); })
                    .column(figures(localized("Copies"), 50, 60, "copies"),
                            [](const Row& row) { return Text(std::to_string(row->copyCount())).monospacedDigits(); })
                    .column(figures(localized("Checked"), 55, 64, ""),
                            [&shared](const Row& row) { return checkedCell(shared.markedCount(*row)); })
                    .column(figures(localized("Size Each"), 70, 90, "size"),
                            [](const Row& row) { return bytesCell(row->size()).foreground(Theme::textSecondary); })
                    .column(figures(localized("Can Free"), 70, 90, "canFree"),
                            [](const Row& row) {
                                // This is the figure of the group for keeping one copy; it doesn't
                                // follow the boxes that are checked.
                                return bytesCell(row->reclaimableBytes())
                                    .help(localized("Space freed if you keep one copy and remove the others"));
                            })
                    .named([](const Row& row) { return row->name(); })
                    .accessibilityLabel(localized("Duplicates"))
                    .sorted(session.sortOrder)
                    .actions({.contextMenu = [&shared](const auto& ids) { return contextMenu(shared, ids); },
                              .preview =
                                  [&shared](const auto& ids) { shared.quickLook(pathsOf(groupsWith(ids, shared))); }}))
        .overlay(when(session.visibleRows->empty(), [&] { return ContentUnavailable::search(shared.searchText()); }));
}

} // namespace norvale
