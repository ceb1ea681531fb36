#include "SpaceLensRootView.h"

#include "SpaceLensResultView.h"
#include "SpaceLensTexts.h"
#include "SpaceRemovalViews.h"

#include <CommonUI/ExportMenu.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/RemovalSheets.h>
#include <CommonUI/ScanPlaceMenu.h>
#include <CommonUI/SearchProgress.h>
#include <CommonUI/ThemeFont.h>
#include <CommonUI/ThemeLine.h>
#include <CommonUI/TrashRemovalViews.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

using Phase = SpaceLensSession::Phase;

std::string placeName(const SpaceLensSession& session) {
    return session.places.selected() ? session.places.selected()->name : "";
}

View placeMenu(SpaceLensSession& session) {
    return View(ScanPlaceMenu{session.places, localized("What to map")}).disabled(session.phase() == Phase::scanning);
}

/// Before a place is measured for the first time, in the edition that needs to be let in.
View firstGrant(SpaceLensSession& session) {
    const ScanLocation* place = session.places.selected();
    if (!place || !session.access.needsFolderGrants() || place->kind == ScanLocation::Kind::folder) return {};
    const bool hasAccess = place->kind == ScanLocation::Kind::home ? !session.places.needsHomeAccess()
                                                                   : session.access.hasVolumeAccess(place->url);
    if (hasAccess) return {};
    return Text(SpaceLensTexts::firstGrant(place->name)).font(Font::callout).foreground(Theme::textMuted);
}

View startScreen(SpaceLensSession& session) {
    return ModuleScanStartScreen{.symbol = "chart.pie",
                                 .title = localized("Disk Anatomy"),
                                 .summary = localized("Disk Anatomy measures every folder and shows the biggest ones "
                                                      "first. Nothing is changed or removed."),
                                 .canScan = session.places.selected() != nullptr,
                                 .historyTitle = localized("Recently Removed"),
                                 .onHistory = [&session] { session.isHistoryPresented = true; },
                                 .onScan = [&session] { session.startScan(); },
                                 .options = VStack{{.spacing = 8}, placeMenu(session), firstGrant(session)}};
}

View scanning(SpaceLensSession& session) {
    return ModuleScanProgress{.title = localized("Scanning"),
                              .detail = SpaceLensTexts::mapping(placeName(session), session.progress()),
                              .stopTitle = localized("Stop"),
                              .onStop = [&session] { session.stopScan(); }};
}

std::string summary(const SpaceLensSession& session) {
    if (session.phase() == Phase::scanning) return SpaceLensTexts::mapping(placeName(session), {});
    if (session.map()) return SpaceLensTexts::summary(session.map()->scan());
    return localized("See what takes up space on your disks, folder by folder.");
}

View exportMenu(SpaceLensSession& session) {
    const SpaceNameSearch& search = session.search;
    const bool hasNothing = search.isActive() && (!search.result() || search.result()->totalCount == 0);
    return ExportMenu{
        .formats = {ExportFormat::csv, ExportFormat::rtf},
        .disabled = session.phase() != Phase::loaded || hasNothing,
        .help = search.isActive()
                    ? localized("Save the search results as a spreadsheet (CSV) or a document (RTF)")
                    : localized("Save the items of the open folder as a spreadsheet (CSV) or a document (RTF)"),
        .exportAs = [&session](ExportFormat format) { session.exportAs(format); }};
}

View header(SpaceLensSession& session) {
    const Binding<std::string> text([&session] { return session.search.text(); },
                                    [&session](std::string typed) { session.search.setText(std::move(typed)); });
    return ModuleHeader{.title = localized("Disk Anatomy"),
                        .summary = summary(session),
                        .scan = ModuleScan{.isBusy = session.phase() == Phase::scanning,
                                           .isEnabled = session.places.selected() != nullptr,
                                           .help = localized("Measures the folders again."),
                                           .action = [&session] { session.startScan(); }},
                        .controls = HStack{{.spacing = 10},
                                           placeMenu(session),
                                           when(session.phase() == Phase::loaded,
                                                [&] { return ModuleSearchField{text, localized("Search by Name")}; })},
                        .actions = exportMenu(session)};
}

View unavailable(SpaceLensSession& session, const std::string& title, const std::string& symbol,
                 const std::string& text, const std::string& button, std::function<void()> action) {
    View buttons = HStack{{.spacing = 10},
                          Button(button, std::move(action)).buttonStyle(VividButtonStyle{}),
                          Button(localized("Choose Folder…"), [&session] {
                              session.places.chooseFolder();
                          }).buttonStyle(PillButtonStyle{})};
    return ContentUnavailable(title, symbol, text, buttons).frame({.maxWidth = infinity, .maxHeight = infinity});
}

View content(SpaceLensSession& session) {
    switch (session.phase()) {
    case Phase::loaded: return SpaceLensResultView{session};
    case Phase::needsAccess:
        return unavailable(session, localized("Access Needed"), "lock",
                           SpaceLensTexts::needsAccess(session.places.selected()), localized("Grant Access…"),
                           [&session] { session.grantAccessAndScan(); });
    case Phase::failed:
        return unavailable(session, localized("Can't Map This Place"), "exclamationmark.triangle", session.errorText(),
                           localized("Try Again"), [&session] { session.startScan(); });
    case Phase::idle:
    case Phase::scanning: break;
    }
    const auto& progress = session.progress();
    return SearchProgress{.text = SpaceLensTexts::mapping(placeName(session), {}),
                          .detail = progress ? SpaceLensTexts::measured(*progress) : "",
                          .stop = [&session] { session.stopScan(); }};
}

} // namespace

View SpaceLensRootView::body(Context&) const {
    auto& shared = session;
    return View(ModuleScanFlow{.isIdle = session.phase() == Phase::idle,
                               .isBusy = session.phase() == Phase::scanning,
                               .start = startScreen(session),
                               .scanning = scanning(session),
                               .results = VStack{{.spacing = 0}, header(session), ThemeLine{}, content(session)}})
        .onAppear([&shared] { shared.places.start(); })
        .filePreview(shared.quickLookPath)
        .modifier(RemovalSheets{.removal = shared.removal,
                                .showsHistory = shared.isHistoryPresented,
                                .noun = TrashNoun::item,
                                .question = [&shared] { return SpaceRemovalQuestion{shared}; },
                                .progress =
                                    [&shared] {
                                        return CountedProgressView::of(shared.removal, shared.removalTargets->size(),
                                                                       localized("Stops before the next item."));
                                    },
                                .width = 520});
}

} // namespace norvale
