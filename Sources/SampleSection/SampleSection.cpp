/*
 * Draws the section from a SampleSession: the start screen, the scan progress, the file list with
 * its checkboxes, and the sheets for removal and history. Views only read the session, and each
 * button or menu item calls one of its methods, so a change becomes visible when body is built
 * again from the new state. A removal goes from the bottom bar's askToRemove to the question in
 * the sheet, then to remove, and ends with endRemoval. The session must outlive all views, as they
 * and their closures hold references to it.
 */
#include "SampleSection.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/FileActions.h>
#include <CommonUI/ModuleCheckbox.h>
#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleHistoryButton.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleSheet.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <CommonUI/ThemeFont.h>
#include <CommonUI/ThemeLine.h>
#include <CommonUI/ThemedBottomBar.h>
#include <CommonUI/TrashHistoryView.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Files/Path.h>
#include <Views/FileIcons.h>
#include <fmt/format.h>

namespace norvale {

namespace {

using Phase = SampleSession::Phase;

// Only 1 takes the singular: "1 file", but "0 files" and "2 files".
std::string counted(std::size_t count) { return fmt::format("{} {}", count, count == 1 ? "file" : "files"); }

View startScreen(SampleSession& session) {
    return ModuleScanStartScreen{.symbol = "magnifyingglass",
                                 .title = "Sample Files",
                                 .summary = "Finds every file of a place, and shows how all sections scan, remove, put "
                                            "back and export.",
                                 .historyTitle = "Recently Removed",
                                 .onHistory = [&session] { session.showsHistory = true; },
                                 .onScan = [&session] { session.scan(); },
                                 .options = ScanPlaceMenu{session.places}};
}

// The detail counts the entries that session.files holds at the time the view is built.
View scanningView(SampleSession& session) {
    return ModuleScanProgress{.title = "Scanning…",
                              .detail = counted(session.files->size()),
                              .progress = session.progress,
                              .stopTitle = "Stop",
                              .onStop = [&session] { session.stopScan(); }};
}

// One line of the list. It refers to a file inside session.files, so it is good only for building
// the view; whatever runs later must copy what it needs.
struct FileRow {
    SampleSession& session;
    const SampleSession::File& file;

    View body(Context&) const {
        using Mark = ModuleCheckbox::Mark;
        // Copies the path and binds the session directly. Capturing this or file would leave the
        // click with a reference to a row or list entry that may be gone.
        auto toggle = [&owner = session, path = file.path] { owner.toggle(path); };
        auto name = lastComponent(file.path);
        View texts = VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 2},
            Text(name).font(ThemeFont::body).foreground(Theme::textPrimary).lineLimit(1),
            Text(FileActions::folderBreadcrumb(file.path, session.access.homeDirectory))
                .font(ThemeFont::smallLabel)
                .foreground(Theme::textSecondary)
                .lineLimit(1),
        };
        View size = Text(ByteText::string(file.bytes)).monospacedDigits().foreground(Theme::textSecondary);
        // The checkbox shows no text of its own here, so the file name becomes its label for
        // VoiceOver.
        return HStack{
            {.spacing = 12},
            View(ModuleCheckbox{session.checked->contains(file.path) ? Mark::on : Mark::off, toggle})
                .accessibilityLabel(name),
            fileIcon(file.path).frame(28, 28),
            texts,
            Spacer(),
            size,
        }
            .padding({.horizontal = 20, .vertical = 7})
            .contextMenu([&owner = session, path = file.path] {
                // Reveal and copy concern this row's file, whereas the export items call the
                // session's exportAs without a path, just as the menu in the header does.
                return std::vector<MenuItem>{
                    {.title = "Show in Finder", .action = [path] { FileActions::reveal({path}); }},
                    {.title = "Copy Path", .action = [path] { FileActions::copyPaths({path}); }},
                    MenuItem::separator(),
                    exportMenuItems({ExportFormat::csv, ExportFormat::rtf, ExportFormat::xlsx}, false,
                                    [&owner](ExportFormat format) { owner.exportAs(format); })};
            });
    }
};

View header(SampleSession& session) {
    // Summed anew each time the header is built, in 64 bits because a few large files already
    // exceed 32.
    std::int64_t bytes = 0;
    for (const auto& file : *session.files)
        bytes += file.bytes;
    View actions = HStack{
        {.spacing = 10},
        Button("Details", [&session] { session.explain(); }).buttonStyle(PillButtonStyle{}),
        ExportMenu{.formats = {ExportFormat::csv, ExportFormat::rtf, ExportFormat::xlsx},
                   .disabled = session.files->empty(),
                   .help = "Saves this list",
                   .exportAs = [&session](ExportFormat format) { session.exportAs(format); }},
        ModuleHistoryButton{"Recently Removed", PillSize::regular, [&session] { session.showsHistory = true; }},
    };
    // The scan button gets both the busy state and the progress, so the header can show a repeated
    // scan while the list is on screen.
    return ModuleHeader{.title = "Sample Files",
                        .summary = counted(session.files->size()) + ", " + ByteText::string(bytes),
                        .scan = ModuleScan{.isBusy = session.phase == Phase::scanning,
                                           .progress = session.progress,
                                           .help = "Scan again",
                                           .action = [&session] { session.scan(); }},
                        .controls = ScanPlaceMenu{session.places},
                        .actions = actions};
}

// Built in every phase, even before the first scan, so it must work with an empty file list.
View results(SampleSession& session) {
    View rows = VStack{
        {.spacing = 0},
        ForEach(*session.files, &SampleSession::File::path,
                [&](const SampleSession::File& file) {
                    // Each row brings its own dividing line, indented by 60 points so that it
                    // starts near the texts and not under the checkbox.
                    return VStack{{.spacing = 0}, FileRow{session, file}, View(ThemeLine{}).padding({.leading = 60})};
                }),
    };
    // The selection is counted by paths in the checked set, the same set that the rows look into
    // for their marks.
    std::size_t count = session.checked->size();
    std::string selection = count == 0 ? "Nothing selected" : counted(count) + " selected";
    // Opens the question only; the files are moved by remove, which the sheet's default button
    // calls. Disabled at zero, so that a question about "0 files" can't be asked from here.
    View remove = View(Button("Move to Trash…", [&session] { session.askToRemove(); }))
                      .buttonStyle(VividButtonStyle{})
                      .disabled(count == 0);
    return VStack{
        {.spacing = 0},
        header(session),
        ThemeLine{},
        ScrollArea(rows),
        ThemedBottomBar{{
            Text(selection).font(ThemeFont::bodyEmphasized).foreground(Theme::textPrimary),
            Text(count == 0 ? "" : ByteText::string(session.checkedBytes())).foreground(Theme::textSecondary),
            Spacer(),
            remove,
        }},
    };
}

/// One sheet for the whole removal.
struct RemovalSheet {
    // Held by reference, so that each build of the sheet sees the current stage; the sheet itself
    // stays in place while its content changes.
    SampleSession& session;

    View body(Context&) const {
        // One way out for all stages: Cancel, the Escape key, the progress view and the result
        // view all call endRemoval.
        auto end = [&owner = session] { owner.endRemoval(); };
        return stage(end).padding(24).frame({.width = 440});
    }

    // Running and finished are tested first, and any other stage gets the question. That includes
    // none, for which body's binding keeps the sheet closed.
    View stage(const std::function<void()>& end) const {
        if (*session.stage == TrashRemovalStage::running)
            return TrashProgressView{"Moving to the Trash…", session.stage->progress, end};
        if (*session.stage == TrashRemovalStage::finished) {
            // Stays empty when there is no removal, when it made no record, or when the history no
            // longer has an entry with that id.
            std::optional<TrashRecord> record;
            const auto& removal = session.removal();
            // Looked up in the history by id instead of using the removal's own copy, so that the
            // result view gets the entry as it stands now.
            if (removal && removal->record)
                if (auto entry = session.trash.record(removal->record->id)) record = *entry;
            return TrashResultView{removal, TrashNoun::file, record, session.trash, end};
        }
        // Counts the checked files at the time of building, so the number matches the one in the
        // bottom bar.
        std::string question = "Move " + counted(session.checked->size()) + " to the Trash?";
        return VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 14},
            Text(question).font(Font::title2.weighing(Weight::semibold)).foreground(Theme::textPrimary),
            Text("You can put them back while they are in the Trash.").foreground(Theme::textSecondary),
            HStack{
                {.spacing = 10},
                Spacer(),
                Button("Cancel", end).keyboardShortcut(Key::escape, end),
                vividDefaultButton("Move to Trash", [&owner = session] { owner.remove(); }),
            },
        };
    }
};

} // namespace

// Puts the three screens and the modal sheets together. All three screens are built each time,
// whatever the phase, and the flags tell ModuleScanFlow which state the session is in.
View SampleSection::body(Context&) const {
    auto& shared = session;
    // The stage alone decides whether the sheet is open. The setter ignores writes, so the sheet
    // can't be closed through the binding: it goes away once the stage is none again.
    Binding<bool> isRemoving([&shared] { return !(*shared.stage == TrashRemovalStage::none); }, [](bool) {});
    return View(ModuleScanFlow{.isIdle = session.phase == Phase::idle,
                               .isBusy = session.phase == Phase::scanning,
                               .start = startScreen(session),
                               .scanning = scanningView(session),
                               .results = results(session)})
        .onAppear([&shared] { shared.places.start(); })
        .modifier(ModuleSheet{isRemoving, [&shared] { return RemovalSheet{shared}; }})
        .modifier(ModuleSheet{
            shared.showsHistory,
            [&shared] { return TrashHistoryView{shared.trash, [&shared] { shared.showsHistory = false; }}; }})
        .modifier(ModuleNotice{shared.notice, "magnifyingglass", "OK"});
}

} // namespace norvale
