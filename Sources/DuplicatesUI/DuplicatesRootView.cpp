/*
 * Assembles the section's screen from the session's phase: a start screen while idle, a progress
 * view while scanning, and otherwise the results with header, notices and content. The views keep
 * no state; their closures call the session or set its fields, and the changed phase decides what
 * is shown next. The sheets for removal and history hang on the whole screen, so they can be
 * opened from the start screen as well as from the results.
 */
#include "DuplicatesRootView.h"

#include "DuplicateCopiesView.h"
#include "DuplicateGroupTable.h"
#include "DuplicateKindList.h"
#include "DuplicatesHeader.h"
#include "DuplicatesRemovalViews.h"
#include "DuplicatesTexts.h"

#include <CommonUI/FileCells.h>
#include <CommonUI/ModuleHistoryButton.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/RemovalSheets.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <CommonUI/SearchNotices.h>
#include <CommonUI/SearchProgress.h>
#include <CommonUI/ThemeLine.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>
#include <Views/SplitView.h>

namespace norvale {

namespace {

using Phase = DuplicatesSession::Phase;

// Used by both the start screen and the notices above the results. The callback searches again
// only once the session has left idle: on the start screen, the user still has to begin the first
// search.
HomeAccessCallout homeAccess(DuplicatesSession& session) {
    return {session.places, session.access,
            localized("To search your Home folder for duplicates, Norvale needs access to it."), [&session] {
                if (session.phase() != Phase::idle) session.startScan();
            }};
}

// The place and the size can be set before the first search. Choosing them here starts nothing,
// because the session is still idle. Without a selected place scanning is off, in line with
// startScan(), which returns at once then.
View startScreen(DuplicatesSession& session) {
    const View choices = HStack{{.spacing = 12}, ScanPlaceMenu{session.places}, DuplicatesSizePicker{session}};
    return ModuleScanStartScreen{
        .symbol = "square.on.square",
        .title = localized("Duplicates"),
        .summary = localized("Norvale compares the contents of your files to find exact copies. Nothing is removed "
                             "until you choose."),
        .canScan = session.places.selected() != nullptr,
        .historyTitle = localized("Recently Removed"),
        .onHistory = [&session] { session.isHistoryPresented = true; },
        .onScan = [&session] { session.startScan(); },
        .options = VStack{{.spacing = 12}, homeAccess(session), choices},
    };
}

// Stopping goes through stopScan(), which resets the session to idle and so leads back to the
// start screen.
View scanning(DuplicatesSession& session) {
    return ModuleScanProgress{.title = localized("Scanning…"),
                              .detail = DuplicatesTexts::progress(session.progress()),
                              .progress = session.progress().fraction(),
                              .stopTitle = localized("Stop"),
                              .onStop = [&session] { session.stopScan(); }};
}

// The list of kinds stands beside two stacked tables, the groups above and the copies of a group
// below, with the removal bar under all of them.
View groups(DuplicatesSession& session) {
    const View tables = SplitView{{.axis = Axis::vertical},
                                  {{.content = DuplicateGroupTable{session}, .minimum = 90},
                                   {.content = DuplicateCopiesView{session}, .minimum = 100, .ideal = 220}}};
    // The preview hangs on the list and both tables together and follows the session's
    // quickLookURL, so any of them can open it by setting that one field.
    return VStack{
        {.spacing = 0},
        HStack{
            {.spacing = 0},
            View(DuplicateKindList{session}).padding({.top = FileCells::roomAboveList}).frame({.width = 240}),
            View(ThemeLine{.vertical = true}),
            tables,
        }
            .filePreview(session.quickLookURL),
        ThemeLine{},
        DuplicatesRemovalBar{session},
    };
}

/// Perhaps because all copies were moved away just now: the way back must not be gone with them.
View noGroups(DuplicatesSession& session) {
    return ContentUnavailable(localized("No Duplicates"), "checkmark.circle",
                              DuplicatesTexts::noDuplicates(session.minimumSize().bytes()),
                              ModuleHistoryButton{.title = localized("Recently Removed"),
                                                  .action = [&session] { session.isHistoryPresented = true; }});
}

View content(DuplicatesSession& session) {
    switch (session.phase()) {
    case Phase::failed: return SearchFailed{session.errorText(), session.places};
    // Asks for all rows left and not for the visible ones. A filter or search text that matches
    // nothing thus keeps the tables and controls on screen, so the user can widen the choice
    // again.
    case Phase::loaded: return session.rows->empty() ? noGroups(session) : groups(session);
    // Idle needs a result too, since the results are built in that phase as well. It shares the
    // progress view with scanning.
    case Phase::idle:
    case Phase::scanning: break;
    }
    return SearchProgress{.text = DuplicatesTexts::step(session.progress()),
                          .detail = DuplicatesTexts::detail(session.progress()),
                          .progress = session.progress().fraction(),
                          .stop = [&session] { session.stopScan(); }};
}

View results(DuplicatesSession& session) {
    // There is no scan before the first search is done, while one runs or after one failed, so the
    // skipped paths are then an empty list.
    const auto skips = session.scan() ? session.scan()->report.privacySkips : std::vector<std::string>();
    return VStack{
        {.spacing = 0}, DuplicatesHeader{session}, SearchNotices{homeAccess(session), skips},
        ThemeLine{},    content(session),
    };
}

} // namespace

View DuplicatesRootView::body(Context&) const {
    auto& shared = session;
    // The three views are built on each call, whatever the phase, because they are plain
    // arguments. Each builder must therefore cope with a session that has no scan or rows yet.
    return View(ModuleScanFlow{.isIdle = session.phase() == Phase::idle,
                               .isBusy = session.phase() == Phase::scanning,
                               .start = startScreen(session),
                               .scanning = scanning(session),
                               .results = results(session)})
        .onAppear([&shared] {
            // Appearing again repeats a failed search only. Loaded results, a running search and
            // the idle start screen are left as they are.
            shared.places.start();
            if (shared.phase() == Phase::failed) shared.startScan(); // another section may have got the access since
        })
        .modifier(RemovalSheets{.removal = shared.removal,
                                .showsHistory = shared.isHistoryPresented,
                                .noun = TrashNoun::copy,
                                .question = [&shared] { return DuplicatesRemovalQuestion{shared}; },
                                .progress =
                                    [&shared] {
                                        return TrashProgressView{
                                            localized("Comparing once more and moving to the Trash…"), shared.removal};
                                    },
                                .width = 560});
}

} // namespace norvale
