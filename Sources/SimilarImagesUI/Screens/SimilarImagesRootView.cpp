/*
 * Puts the whole section together: a start screen, a scanning screen and the results, with the
 * sheets for removal, history and export on top. The phase of the session drives everything, both
 * the choice among the three screens and the content below the header of the results. User actions
 * call the session, and the screens are built anew from its state. The results place the kinds,
 * the groups and the photos of the selected group side by side above the removal bar.
 */
#include "SimilarImagesRootView.h"

#include "SimilarGroupDetail.h"
#include "SimilarGroupList.h"
#include "SimilarImagesHeader.h"
#include "SimilarImagesRemovalViews.h"
#include "SimilarImagesTexts.h"
#include "SimilarKindList.h"

#include <CommonUI/FileCells.h>
#include <CommonUI/ModuleHistoryButton.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleSheet.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/RemovalSheets.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <CommonUI/SearchNotices.h>
#include <CommonUI/SearchProgress.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeLine.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

using Phase = SimilarImagesSession::Phase;

// Used by both the start screen and the results. The callback starts a search only if the phase
// isn't idle: on the start screen the user still has to choose and press the button, while on the
// results a search is already wanted.
HomeAccessCallout homeAccess(SimilarImagesSession& session) {
    return {session.places, session.access,
            localized("To search your Home folder for similar images, Norvale needs access to it."), [&session] {
                if (session.phase() != Phase::idle) session.startScan();
            }};
}

View startScreen(SimilarImagesSession& session) {
    const View choices = HStack{{.spacing = 16}, SimilaritySlider{session}, ScanPlaceMenu{session.places}};
    return ModuleScanStartScreen{
        .symbol = "photo.stack",
        .title = localized("Similar Images"),
        .summary = localized("Norvale looks at your photos on this Mac and groups the ones that look alike. The first "
                             "search can take a few minutes. Photos inside the Photos app are not searched."),
        .canScan = session.places.selected() != nullptr,
        .historyTitle = localized("Recently Removed"),
        .onHistory = [&session] { session.isHistoryPresented = true; },
        .onScan = [&session] { session.startScan(); },
        .options = VStack{{.spacing = 12}, homeAccess(session), choices},
    };
}

View scanning(SimilarImagesSession& session) {
    // Progress is empty until there are numbers to show, and the text then speaks of looking for
    // photos. After that it counts, as in "120 of 4000".
    const auto& progress = session.progress();
    return ModuleScanProgress{
        .title = localized("Scanning…"),
        .detail = progress ? localized("Looking at your photos · %lld of %lld", progress->done, progress->total)
                           : localized("Looking for photos…"),
        .progress = session.fraction(),
        .stopTitle = localized("Stop"),
        .onStop = [&session] { session.stopScan(); }};
}

// The same progress as on the scanning screen, in the form that stands below the header of the
// results.
View searchProgress(SimilarImagesSession& session) {
    const auto& progress = session.progress();
    return SearchProgress{
        .text = progress ? localized("Looking at your photos…") : localized("Looking for photos…"),
        .detail = progress ? localized("%lld of %lld", progress->done, progress->total) : "",
        .progress = session.fraction(),
        .stop = [&session] { session.stopScan(); },
    };
}

View groups(SimilarImagesSession& session) {
    // The paths of the selected group, in the order of its cards, for the file preview. They stay
    // empty when no group is selected. The preview is attached to the three columns and not to the
    // removal bar.
    std::vector<std::string> paths;
    if (const auto& group = *session.selectedGroup)
        for (const auto& image : group->images())
            paths.push_back(image->id());
    return VStack{
        {.spacing = 0},
        HStack{
            {.spacing = 0},
            View(SimilarKindList{session}).padding({.top = FileCells::roomAboveList}).frame({.width = 210}),
            ThemeLine{.vertical = true},
            View(SimilarGroupList{session}).padding({.top = FileCells::roomAboveList}).frame({.width = 260}),
            ThemeLine{.vertical = true},
            SimilarGroupDetail{session},
        }
            .filePreview(session.quickLookPath, std::move(paths)),
        ThemeLine{},
        SimilarImagesRemovalBar{session},
    };
}

/// Perhaps because all extra photos were moved away just now: the way back must not be gone with them.
View noGroups(SimilarImagesSession& session) {
    // Needs a finished scan, as it reads scan() without a test. content calls it only in the
    // loaded phase.
    return ContentUnavailable(
        localized("No Similar Images"), "checkmark.circle",
        SimilarImagesTexts::nothingFound(session.scan()->images.size(), session.hasLooserGroups()),
        ModuleHistoryButton{.title = localized("Recently Removed"),
                            .action = [&session] { session.isHistoryPresented = true; }});
}

View content(SimilarImagesSession& session) {
    // Every phase is listed and there is no default, so a compiler can warn when a new one is
    // added. Idle and scanning leave the switch and show the progress. A loaded search without any
    // groups gets its own message instead of empty columns.
    switch (session.phase()) {
    case Phase::failed: return SearchFailed{session.errorText(), session.places};
    case Phase::loaded:
        if (!session.groups().empty()) return groups(session);
        return noGroups(session);
    case Phase::idle:
    case Phase::scanning: break;
    }
    return searchProgress(session);
}

View results(SimilarImagesSession& session) {
    // Without a scan there are no skipped places to report, so the notices get an empty list.
    const auto skips = session.scan() ? session.scan()->report.privacySkips : std::vector<std::string>();
    return VStack{
        {.spacing = 0},   SimilarImagesHeader{session}, SearchNotices{homeAccess(session), skips}, ThemeLine{},
        content(session),
    };
}

/// What the sheet of an Excel export shows.
struct SimilarExportProgressView {
    SimilarImagesSession& session;

    View body(Context&) const {
        // The progress can be empty, and so can its fraction, for instance if the export ends
        // while the sheet is still up. The sheet then shows zero instead of reading a missing
        // value.
        const auto progress = session.exportProgress().value_or(SimilarImageProgress());
        // Shared by the button and the Escape key, so both cancel in the same way.
        const auto stop = [&shared = session] { shared.cancelExport(); };
        return VStack{
            {.spacing = 14},
            ProgressBar(progress.fraction().value_or(0), localized("Preparing thumbnails…")),
            Text(localized("Preparing thumbnails…")),
            Text(localized("%lld of %lld", progress.done, progress.total))
                .foreground(Theme::textSecondary)
                .monospacedDigits(),
            Button(localized("Stop"), stop)
                .buttonStyle(PillButtonStyle{})
                .keyboardShortcut(Key::escape, stop)
                .help(localized("Stops without saving the file")),
        }
            .padding(20)
            .frame({.width = 420});
    }
};

} // namespace

View SimilarImagesRootView::body(Context&) const {
    auto& shared = session;
    // The sheet is up exactly as long as the session has export progress. Closing it cancels the
    // export. A true is ignored, because only the session can start an export.
    const Binding<bool> isExporting([&shared] { return shared.exportProgress().has_value(); },
                                    [&shared](bool isUp) {
                                        if (!isUp) shared.cancelExport();
                                    });
    // All three screens are built on each call, whatever the phase, because they are passed as
    // finished views. Their functions therefore have to cope with every phase: in idle, the
    // results hold a header and the search progress.
    return View(ModuleScanFlow{.isIdle = session.phase() == Phase::idle,
                               .isBusy = session.phase() == Phase::scanning,
                               .start = startScreen(session),
                               .scanning = scanning(session),
                               .results = results(session)})
        .onAppear([&shared] {
            shared.places.start();
            // Only a failed search is started again. Idle keeps waiting for the user, and loaded
            // results stay as they are when the user comes back.
            if (shared.phase() == Phase::failed) shared.startScan(); // another section may have got the access since
        })
        .modifier(RemovalSheets{.removal = shared.removal,
                                .showsHistory = shared.isHistoryPresented,
                                .noun = TrashNoun::file,
                                .question = [&shared] { return SimilarImagesRemovalQuestion{shared}; },
                                .progress =
                                    [&shared] {
                                        return TrashProgressView{
                                            localized("Checking once more and moving to the Trash…"), shared.removal};
                                    },
                                .width = SimilarImagesRemovalQuestion::sheetWidth})
        .modifier(ModuleSheet{isExporting, [&shared] { return SimilarExportProgressView{shared}; }});
}

} // namespace norvale
