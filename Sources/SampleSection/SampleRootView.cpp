/*
 * Lays out the whole screen of the section from the phase of its SampleSession: a start screen
 * when idle, the progress while scanning, and the results otherwise. The small functions each
 * build one part, and their buttons call startScan, stopScan and the like on the session, whose
 * new phase then decides what is shown. body builds the start, scanning and results views together
 * each time, so each of them has to cope with every phase. Removal and history are sheets attached
 * to the same view.
 */
#include "SampleRootView.h"

#include "SampleRemovalViews.h"
#include "SampleTable.h"
#include "SampleTexts.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/RemovalSheets.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <CommonUI/SearchNotices.h>
#include <CommonUI/ThemeLine.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

using Phase = SampleSession::Phase;

// Used both on the start screen and above the results, which is why its callback has to look at
// the phase.
HomeAccessCallout homeAccess(SampleSession& session) {
    return {session.places, session.access, localized("To search your Home folder, Norvale needs access to it."),
            [&session] {
                // When idle, the start screen is up and the scan waits for its own button. In the
                // other phases the user has already asked for a search, so it starts again at once
                // with the new access.
                if (session.phase() != Phase::idle) session.startScan();
            }};
}

// Scanning can be started only when a place is selected; selected() gives null when there is none.
View startScreen(SampleSession& session) {
    return ModuleScanStartScreen{.symbol = "magnifyingglass",
                                 .title = localized("Sample Files"),
                                 .summary = localized("Finds every file of a place, and shows how all sections search, "
                                                      "remove, put back and export."),
                                 .canScan = session.places.selected() != nullptr,
                                 .historyTitle = localized("Recently Removed"),
                                 .onHistory = [&session] { session.isHistoryPresented = true; },
                                 .onScan = [&session] { session.startScan(); },
                                 .options = VStack{{}, homeAccess(session), ScanPlaceMenu{session.places}}};
}

View scanning(SampleSession& session) {
    return ModuleScanProgress{.title = localized("Scanning…"),
                              .detail = SampleTexts::searching(session.filesSeen()),
                              .stopTitle = localized("Stop"),
                              .onStop = [&session] { session.stopScan(); }};
}

View header(SampleSession& session) {
    const bool isBusy = session.phase() == Phase::scanning;
    // The place menu is locked during a scan, while the search field stays usable.
    return ModuleHeader{.title = localized("Sample Files"),
                        .summary = SampleTexts::summary(session.rows),
                        .scan = ModuleScan{.isBusy = isBusy,
                                           .help = localized("Searches again."),
                                           .action = [&session] { session.startScan(); }},
                        .controls = HStack{{.spacing = 10},
                                           View(ScanPlaceMenu{session.places}).disabled(isBusy),
                                           ModuleSearchField{session.searchText, localized("Search")}},
                        .actions = ExportMenu{.formats = {ExportFormat::csv, ExportFormat::rtf},
                                              .disabled = session.rows->empty(),
                                              .help = localized("Saves the files shown"),
                                              .exportAs = [&session](auto format) { session.exportAs(format); }}};
}

// The table and the removal bar appear in the loaded phase alone. Idle and scanning share the
// progress view; idle gets here because body builds the results in every phase.
View content(SampleSession& session) {
    switch (session.phase()) {
    case Phase::failed: return SearchFailed{session.errorText(), session.places};
    case Phase::loaded: return VStack{{.spacing = 0}, SampleTable{session}, SampleRemovalBar{session}};
    case Phase::idle:
    case Phase::scanning: break;
    }
    return scanning(session);
}

View results(SampleSession& session) {
    const bool isLoaded = session.phase() == Phase::loaded;
    // findings() is read only once the phase is loaded. In the other phases the notices get an
    // empty list, as there are no skipped folders to tell of yet.
    const auto skips = isLoaded ? session.findings().privacySkips : std::vector<std::string>();
    return VStack{
        {.spacing = 0}, header(session), SearchNotices{homeAccess(session), skips}, ThemeLine{}, content(session),
    };
}

} // namespace

View SampleRootView::body(Context&) const {
    // The closures below run long after body has returned, so they capture this reference to the
    // session and not the view.
    auto& shared = session;
    return View(ModuleScanFlow{.isIdle = session.phase() == Phase::idle,
                               .isBusy = session.phase() == Phase::scanning,
                               .start = startScreen(session),
                               .scanning = scanning(session),
                               .results = results(session)})
        .onAppear([&shared] {
            // This runs at each appearance, so coming back to the section retries a failed search
            // but leaves loaded results and a running scan as they are.
            shared.places.start();
            if (shared.phase() == Phase::failed) shared.startScan(); // another section may have got the access since
        })
        .modifier(RemovalSheets{
            .removal = shared.removal,
            .showsHistory = shared.isHistoryPresented,
            .noun = TrashNoun::file,
            .question = [&shared] { return SampleRemovalQuestion{shared}; },
            .progress = [&shared] { return TrashProgressView{localized("Moving to the Trash…"), shared.removal}; }});
}

} // namespace norvale
