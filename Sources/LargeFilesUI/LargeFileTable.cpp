/*
 * Shows the session's rows as a table with a box, name, folder, kind, last use and size for each
 * file. Selection, menu and preview deal in paths, while the boxes address files by row number.
 * Marking, previewing and exporting go through the session; revealing and copying go straight to
 * the file actions. The session does the sorting, so the sort keys of the columns must be the
 * names that it sorts by.
 */
#include "LargeFileTable.h"

#include "LargeFilesTexts.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/FileCells.h>
#include <Files/Path.h>
#include <Text/Dates.h>
#include <Text/Localized.h>
#include <Views/Table.h>

namespace norvale {

namespace {

using Row = LargeFileRows::value_type;

View markToggle(LargeFilesSession& session, const LargeFileRow& row) {
    // A locked file shows a lock with its reason in place of the box, in line with the session,
    // which does not mark such files.
    if (row.file.lock) return FileCells::lock(note(*row.file.lock));
    // Both directions go through the session, so the box also follows marks that were set
    // elsewhere, such as from the context menu.
    const Binding<bool> isOn([&session, number = row.number] { return session.isMarked(number); },
                             [&session, number = row.number](bool on) { session.setMarked(number, on); });
    return View(Toggle("", isOn))
        .accessibilityLabel(localized("Move %@ to the Trash", row.name()))
        .help(localized("Check to move to the Trash"));
}

View nameCell(const LargeFile& file) {
    const auto mark = [] {
        return FileCells::sharedStorage(
            localized("This file has other names (hard links); removing one name may not free space."));
    };
    return FileCells::name(file.typeIdentifier, file.name(), when(file.isHardLinked(), mark));
}

View lastUsedCell(const std::optional<LastUse>& use) {
    // Without a known date the cell stays blank and its help says so. Otherwise the help names the
    // source, since a file for which only the creation date is known shows that one as its last
    // use.
    return FileCells::secondary(use ? mac::shortDate(use->date) : "")
        .help(use ? LargeFilesTexts::title(use->source) : localized("Unknown"));
}

/// The items share the paths: there may be tens of thousands.
std::vector<MenuItem> contextMenu(LargeFilesSession& session, const std::set<std::string>& chosen) {
    // The actions run later, so each holds a share of this copy and none relies on the caller's
    // set still being there.
    const auto paths = std::make_shared<const std::set<std::string>>(chosen);
    std::vector<MenuItem> items;
    // Checking needs files to act on, so both items and their separator are left out when nothing
    // is chosen. Locked files among the paths are passed over by the session.
    if (!paths->empty())
        items = {{.title = localized("Check"), .action = [&session, paths] { session.setMarked(*paths, true); }},
                 {.title = localized("Uncheck"), .action = [&session, paths] { session.setMarked(*paths, false); }},
                 MenuItem::separator()};
    items.push_back({.title = localized("Show in Finder"), .action = [paths] { FileActions::reveal(*paths); }});
    items.push_back({.title = localized("Quick Look"), .action = [&session, paths] { session.quickLook(*paths); }});
    // None or one path takes the singular, two or more the plural.
    items.push_back({.title = paths->size() < 2 ? localized("Copy Path") : localized("Copy Paths"),
                     .action = [paths] { FileActions::copyPaths(*paths); }});
    items.push_back(MenuItem::separator());
    // An empty set of paths makes the session export all the rows shown, so exporting works
    // without a choice too.
    items.push_back(exportMenuItems({ExportFormat::csv, ExportFormat::rtf}, !paths->empty(),
                                    [&session, paths](ExportFormat format) { session.exportAs(format, *paths); }));
    return items;
}

View emptyState(const LargeFilesSession& session) {
    // Rows on show need no message. When there are none, a search text is named as the reason
    // before the minimum size is, since the text may be hiding files that are large enough.
    if (!session.rows->empty()) return {};
    if (!session.searchText->empty()) return ContentUnavailable::search(session.searchText);
    return ContentUnavailable(
        localized("No Big Files"), "doc.badge.ellipsis",
        localized("Nothing here is larger than %@.", ByteText::string(session.minimumSize().bytes())));
}

} // namespace

View LargeFileTable::body(Context&) const {
    // The closures below capture the session itself, as they may run when this view is gone.
    auto& shared = session;
    const auto trailing = HorizontalAlignment::trailing;
    // A row is identified by its path and not by its place in the table, so the selection stays
    // with its files when the order changes.
    return View(Table<Row, std::string>(
                    session.rows, [](const Row& row) { return row->file.path; }, session.selection)
                    .column({.width = 22}, [&shared](const Row& row) { return markToggle(shared, *row); })
                    .column({.title = localized("Name"), .minWidth = 140, .idealWidth = 320, .sortKey = "name"},
                            [](const Row& row) { return nameCell(row->file); })
                    .column({.title = localized("Folder"), .minWidth = 90, .idealWidth = 220, .sortKey = "folder"},
                            [](const Row& row) {
                                // A long breadcrumb is cut at its head, which keeps the innermost
                                // folder readable; the help gives the folder's full path.
                                return FileCells::secondary(row->folder)
                                    .truncation(Truncation::head)
                                    .help(mac::parent(row->file.path));
                            })
                    .column({.title = localized("Kind"),
                             .minWidth = 70,
                             .idealWidth = 80,
                             .sortKey = "kind",
                             .grows = false},
                            [](const Row& row) { return FileCells::secondary(row->kindTitle()); })
                    .column({.title = localized("Last Used"),
                             .minWidth = 85,
                             .idealWidth = 100,
                             .sortKey = "lastUsed",
                             .grows = false},
                            [](const Row& row) { return lastUsedCell(row->file.lastUse); })
                    .column({.title = localized("Size"),
                             .minWidth = 58,
                             .idealWidth = 80,
                             .sortKey = "size",
                             .alignment = trailing,
                             .grows = false},
                            [](const Row& row) {
                                // Digits of equal width keep the sizes aligned from row to row.
                                return Text(ByteText::string(row->size())).monospacedDigits().lineLimit(1);
                            })
                    .named([](const Row& row) { return row->name(); })
                    .accessibilityLabel(localized("Large Files"))
                    .sorted(session.sortOrder)
                    .actions({.contextMenu = [&shared](auto& paths) { return contextMenu(shared, paths); },
                              .primary = FileActions::reveal,
                              .preview = [&shared](auto& paths) { shared.quickLook(paths); }}))
        .overlay(emptyState(session))
        .filePreview(session.quickLookURL);
}

} // namespace norvale
