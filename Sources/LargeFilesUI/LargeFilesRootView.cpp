/*
 * Puts the section's screen together and shows a part of it by the session's phase: the start
 * screen when idle, progress while scanning, the results otherwise. The helpers read the session
 * and keep nothing themselves; their buttons call the session, whose phase then changes what is
 * shown. The sheets for removal and history are attached around all of this, so they do not belong
 * to one phase.
 */
#include "LargeFilesRootView.h"

#include "FilterList.h"
#include "LargeFileTable.h"
#include "LargeFilesHeader.h"
#include "LargeFilesTexts.h"
#include "RemovalViews.h"

#include <CommonUI/FileCells.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/RemovalSheets.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <CommonUI/SearchNotices.h>
#include <CommonUI/SearchProgress.h>
#include <CommonUI/ThemeLine.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>

#include <algorithm>

namespace norvale {

namespace {

using Phase = LargeFilesSession::Phase;

std::string placeName(const LargeFilesSession& session) {
    const ScanLocation* place = session.places.selected();
    return place ? place->name : "";
}

HomeAccessCallout homeAccess(LargeFilesSession& session) {
    return {session.places, session.access,
            localized("To search your Home folder for large files, Norvale needs access to it."), [&session] {
                // While idle this starts nothing, so that on the start screen the user still
                // decides when to search.
                if (session.phase() != Phase::idle) session.startScan();
            }};
}

View startScreen(LargeFilesSession& session) {
    const View choices = HStack{{.spacing = 12}, ScanPlaceMenu{session.places}, LargeFilesSizePicker{session}};
    return ModuleScanStartScreen{
        .symbol = "doc.badge.clock",
        .title = localized("Big & Forgotten"),
        .summary = localized("Find big files you may no longer need, on your Mac and on external disks."),
        .canScan = session.places.selected() != nullptr,
        .historyTitle = localized("Recently Removed"),
        .onHistory = [&session] { session.isHistoryPresented = true; },
        .onScan = [&session] { session.startScan(); },
        .options = VStack{{.spacing = 12}, homeAccess(session), choices},
    };
}

View scanning(LargeFilesSession& session) {
    const auto& [files, found] = session.progress();
    // The counts may come back as an empty text; the place being searched is named then, so that
    // the line is not blank.
    const std::string counts = LargeFilesTexts::counts(files, found);
    return ModuleScanProgress{.title = localized("Scanning…"),
                              .detail = counts.empty() ? LargeFilesTexts::lookingIn(placeName(session)) : counts,
                              .stopTitle = localized("Stop"),
                              .onStop = [&session] { session.stopScan(); }};
}

/// In the smallest window the filters give way, so that the table shows all its columns.
View filtersAndTable(LargeFilesSession& session, double width) {
    constexpr double leastTableWidth = 563;
    // The filters get what the table leaves over, within limits: a width of 800 gives them 237,
    // 700 would give 137 and is raised to 216, and 1000 would give 437 and is cut to 270.
    const double filterWidth = std::clamp(width - leastTableWidth, 216.0, 270.0);
    return HStack{{.spacing = 0},
                  View(FilterList{session}).padding({.top = FileCells::roomAboveList}).frame({.width = filterWidth}),
                  View(ThemeLine{.vertical = true}),
                  LargeFileTable{session}};
}

View content(LargeFilesSession& session) {
    // Has to come before the next test, which a failed search would pass as well and then show as
    // one still running.
    if (session.phase() == Phase::failed) return SearchFailed{session.errorText(), session.places};
    if (session.phase() != Phase::loaded) {
        const auto& [files, found] = session.progress();
        return SearchProgress{.text = LargeFilesTexts::lookingIn(placeName(session)),
                              .detail = LargeFilesTexts::counts(files, found),
                              .stop = [&session] { session.stopScan(); }};
    }
    // The width is known only inside the reader, so the split between filters and table is worked
    // out there.
    return VStack{
        {.spacing = 0},
        GeometryReader([&session](Size room) { return filtersAndTable(session, room.width); }),
        ThemeLine{},
        LargeFilesRemovalBar{session},
    };
}

View results(LargeFilesSession& session) {
    const bool isLoaded = session.phase() == Phase::loaded;
    // The scan may be null before the loaded phase, so the skipped paths are read only behind that
    // check and the notices get an empty list otherwise.
    const auto skips = isLoaded ? session.scan()->report.privacySkips : std::vector<std::string>();
    return VStack{
        {.spacing = 0}, LargeFilesHeader{session}, SearchNotices{homeAccess(session), skips},
        ThemeLine{},    content(session),
    };
}

} // namespace

View LargeFilesRootView::body(Context&) const {
    auto& shared = session;
    // All three screens are built here whatever the phase, so each helper must cope with phases in
    // which its screen is not the one shown.
    return View(ModuleScanFlow{.isIdle = session.phase() == Phase::idle,
                               .isBusy = session.phase() == Phase::scanning,
                               .start = startScreen(session),
                               .scanning = scanning(session),
                               .results = results(session)})
        .onAppear([&shared] {
            // Comes before the retry, because a search asks the places which one is selected.
            shared.places.start();
            if (shared.phase() == Phase::failed) shared.startScan(); // another section may have got the access since
        })
        .modifier(RemovalSheets{.removal = shared.removal,
                                .showsHistory = shared.isHistoryPresented,
                                .noun = TrashNoun::file,
                                .question = [&shared] { return LargeFilesRemovalQuestion{shared}; },
                                .progress =
                                    [&shared] {
                                        // Counts the marked files when the progress is asked for,
                                        // not when the screen was built.
                                        return CountedProgressView::of(shared.removal, shared.markedFiles->size(),
                                                                       localized("Stops before the next file."));
                                    }});
}

} // namespace norvale
