/*
 * Shows the copies of the selected group as a table, or a hint while no group is selected. The
 * body takes the selected row from the session once and builds the cells from it. Checking a box,
 * Quick Look and the choice of files go back to the session, while the Finder and the paths are
 * left to the shared file actions.
 */
#include "DuplicateCopiesView.h"

#include "DuplicatesTexts.h"

#include <CommonUI/FileActions.h>
#include <CommonUI/FileCells.h>
#include <CommonUI/Theme.h>
#include <Files/Path.h>
#include <Text/Dates.h>
#include <Text/Localized.h>
#include <Views/Table.h>

namespace norvale {

namespace {

using Group = std::shared_ptr<const DuplicateGroupRow>;

// A locked copy gets a lock with its reason in place of the box. For others the box keeps no
// state: it reads the mark from the session and writes it back there, together with the group, so
// that the session can judge the copy among its siblings.
View markToggle(DuplicatesSession& session, const DuplicateFileRow& copy, const Group& group) {
    if (copy.file.lock) return FileCells::lock(DuplicatesTexts::note(*copy.file.lock));
    // The row holds the copy.
    const Binding<bool> isOn([&session, &copy, group] { return session.isMarked(copy); },
                             [&session, &copy, group](bool on) { session.setMarked(copy, on, *group); });
    // The session decides whether the box may change. When it may not, the help tells why.
    const bool isEnabled = session.canToggle(copy, *group);
    return View(Toggle("", isOn))
        .accessibilityLabel(localized("Move %@ to the Trash", copy.name()))
        .disabled(!isEnabled)
        .help(isEnabled ? localized("Check to move to the Trash") : localized("One copy always stays"));
}

View nameCell(const DuplicateFileRow& copy) {
    // The mark for shared storage appears only when the row has a note about it.
    return HStack{
        {.spacing = 6},
        Text(copy.name()).lineLimit(1).truncation(Truncation::middle),
        when(!copy.spaceNote.empty(), [&] { return FileCells::sharedStorage(copy.spaceNote); }),
    };
}

// A missing date leaves the cell empty.
View dateCell(const std::optional<mac::Date>& date) { return FileCells::secondary(date ? mac::shortDate(*date) : ""); }

std::vector<MenuItem> contextMenu(DuplicatesSession& session, const std::set<std::string>& chosen) {
    if (chosen.empty()) return {};
    // The actions run after this function has returned, when `chosen` may be gone. They share one
    // copy of the set instead of holding one each.
    const auto paths = std::make_shared<const std::set<std::string>>(chosen);
    return {{.title = localized("Show in Finder"), .action = [paths] { FileActions::reveal(*paths); }},
            {.title = localized("Quick Look"), .action = [&session, paths] { session.quickLook(*paths); }},
            {.title = paths->size() < 2 ? localized("Copy Path") : localized("Copy Paths"),
             .action = [paths] { FileActions::copyPaths(*paths); }}};
}

} // namespace

View DuplicateCopiesView::body(Context&) const {
    // The closures below capture this reference. Naming the member in them would capture the view
    // itself, which may be gone when they run.
    auto& shared = session;
    // Holding the row keeps its copies alive for the closures even after the selection has moved
    // on.
    const Group group = session.selectedRow;
    if (!group)
        return Text(localized("Select a group to see its copies"))
            .foreground(Theme::textSecondary)
            .frame({.maxWidth = infinity, .maxHeight = infinity});
    // Points to the files but owns the group, so the table gets the list without copying it and
    // the group stays as long as the table needs it.
    const std::shared_ptr<const std::vector<DuplicateFileRow>> copies(group, &group->files);
    // Rows are known by their path, and so are the selected files. It is returned as a reference
    // to spare a copy.
    const auto pathOf = [](const DuplicateFileRow& copy) -> auto& { return copy.file.path; };
    return Table<DuplicateFileRow, std::string>(copies, pathOf, session.selectedFiles)
        .column({.width = 22}, [&shared, group](const auto& copy) { return markToggle(shared, copy, group); })
        .column({.title = localized("%lld Copies", copies->size()), .minWidth = 120, .idealWidth = 260}, nameCell)
        .column({.title = localized("Folder"), .minWidth = 120, .idealWidth = 320},
                [](const DuplicateFileRow& copy) {
                    // The cell shows the folder as seen from the place that was searched; the help
                    // gives the full path.
                    return FileCells::secondary(copy.folder)
                        .truncation(Truncation::middle)
                        .help(mac::parent(copy.file.path));
                })
        .column({.title = localized("Date Added"), .minWidth = 88, .idealWidth = 95, .grows = false},
                [](const DuplicateFileRow& copy) { return dateCell(copy.file.addedDate); })
        .column({.title = localized("Modified"), .minWidth = 88, .idealWidth = 95, .grows = false},
                [](const DuplicateFileRow& copy) { return dateCell(copy.file.modificationDate); })
        .accessibilityLabel(localized("Copies"))
        .actions({.contextMenu = [&shared](const auto& paths) { return contextMenu(shared, paths); },
                  .primary = FileActions::reveal,
                  .preview = [&shared](const auto& paths) { shared.quickLook(paths); }});
}

} // namespace norvale
