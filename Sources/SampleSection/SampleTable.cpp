/*
 * Lays out the found files as a table with a checkbox, name, folder and size. Rows come from the
 * session's derived list and are identified by path. Checks and the highlighted selection are
 * separate: the box writes marks by file number, while the menu works on the highlighted paths.
 */
#include "SampleTable.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>
#include <Views/FileIcons.h>
#include <Views/Table.h>

namespace norvale {

namespace {

// The binding keeps the file's number, not the reference to the row, which may be gone by the time
// the box is clicked.
View checkbox(SampleSession& session, const SampleFile& file) {
    const Binding<bool> isOn([&session, number = file.number] { return session.isMarked(number); },
                             [&session, number = file.number](bool on) { session.setMarked(number, on); });
    return View(Toggle("", isOn)).accessibilityLabel(localized("Check"));
}

View nameCell(const SampleFile& file) {
    return HStack{{.spacing = 8}, fileIcon(file.path).frame(18, 18), Text(file.name()).lineLimit(1)}.help(file.path);
}

// Cut in the middle, so both ends of a long path stay readable; the tooltip has the whole text.
View secondaryCell(const std::string& text) {
    return Text(text).lineLimit(1).truncation(Truncation::middle).foreground(Theme::textSecondary).help(text);
}

std::vector<MenuItem> contextMenu(const std::set<std::string>& paths) {
    // Without paths there is no menu. Both actions hold their own copy, as they run later.
    if (paths.empty()) return {};
    return {{.title = localized("Show in Finder"), .action = [paths] { FileActions::reveal(paths); }},
            {.title = paths.size() == 1 ? localized("Copy Path") : localized("Copy Paths"),
             .action = [paths] { FileActions::copyPaths(paths); }}};
}

} // namespace

View SampleTable::body(Context&) const {
    // The sort keys "name" and "size" must match those in SampleSession::shownFiles; Folder has
    // none.
    return Table<SampleFile, std::string>(session.rows, &SampleFile::path, session.selection)
        .column({.width = 24}, [&shared = session](const SampleFile& file) { return checkbox(shared, file); })
        .column({.title = localized("Name"), .minWidth = 160, .idealWidth = 320, .sortKey = "name"}, nameCell)
        .column({.title = localized("Folder"), .minWidth = 120, .idealWidth = 240},
                [](const SampleFile& file) { return secondaryCell(file.folder); })
        .column({.title = localized("Size"),
                 .minWidth = 70,
                 .idealWidth = 90,
                 .sortKey = "size",
                 .alignment = HorizontalAlignment::trailing,
                 .grows = false},
                [](const SampleFile& file) { return Text(ByteText::string(file.bytes)).monospacedDigits(); })
        .accessibilityLabel(localized("Files"))
        .sorted(session.sortOrder)
        .actions({.contextMenu = contextMenu, .primary = FileActions::reveal});
}

} // namespace norvale
