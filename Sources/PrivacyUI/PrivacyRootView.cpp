/*
 * Builds the Privacy screen from the session's state and hands the user's actions back to it. The
 * body picks between a start screen, a progress screen and the results. Around them it hangs the
 * dialogs for confirming a removal, for clearing data in a browser, for waiting until a browser
 * quits and for what went wrong. Nothing is stored here: buttons call the session, its observed
 * values change, and the screen is built from them again.
 */
#include "PrivacyRootView.h"

#include "BrowserCleanup.h"
#include "PrivacyRemovalViews.h"
#include "PrivacySourceDetail.h"
#include "PrivacySourceList.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/Callout.h>
#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleSheet.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

/// What keeps browser data from being read, if anything. `margin`: at its sides.
View accessCallout(PrivacySession& session, double margin) {
    // The start screen passes 0 because it places the callout among its own options; the results
    // pass 16 to set it in from the edges.
    const Padding around{.horizontal = margin, .bottom = 16};
    // A missing Home folder grant comes first and hides the Full Disk Access callout, so the user
    // sees one request at a time.
    if (session.access.homeAccess() == HomeAccessState::missing)
        return View(Callout{"folder.badge.questionmark",
                            localized("Browser data cannot be read without access to your Home folder."),
                            localized("Grant Access…"), Callout::ButtonKind::secondary,
                            [&session] {
                                session.access.grantHomeAccess();
                                // The state is read again after the request, since the user may
                                // have declined. Only a real grant starts a scan.
                                if (session.access.homeAccess() == HomeAccessState::granted) session.startScan();
                            }})
            .padding(around);
    // With both grants in place the view is empty, so callers can put it in their layout without a
    // test.
    if (session.access.fullDiskAccess() == FullDiskAccessState::granted) return {};
    return View(FullDiskAccessCallout{localized("Safari's data can only be read with Full Disk Access."),
                                      session.access, localized("Open System Settings")})
        .padding(around);
}

View startScreen(PrivacySession& session) {
    return ModuleScanStartScreen{.symbol = "hand.raised",
                                 .title = localized("Privacy"),
                                 .summary =
                                     localized("See the traces your browsers and recent files leave on your Mac. "
                                               "Passwords, cards and addresses are never touched."),
                                 .onScan = [&session] { session.startScan(); },
                                 .options = accessCallout(session, 0)};
}

View scanning() {
    return ModuleScanProgress{.title = localized("Scanning…"),
                              .detail = localized("Looking for traces in your browsers and recent files…")};
}

// The scan button is off during a removal, when startScan() would ignore it anyway. A running scan
// shows as busy instead.
View header(PrivacySession& session) {
    return ModuleHeader{.title = localized("Privacy"),
                        .summary = localized("Traces on this Mac. Passwords, cards and addresses are never touched."),
                        .scan = ModuleScan{.isBusy = session.isScanning(),
                                           .isEnabled = !session.activity(),
                                           .help = localized("Looks for traces again."),
                                           .action = [&session] { session.startScan(); }}};
}

View traces(PrivacySession& session) {
    constexpr double listWidth = 230;
    // The body builds the results on each pass, even before the first scan. This early return is
    // needed then, because PrivacySourceList reads the scan without checking that there is one.
    if (!session.scan()) return View(Spinner(32)).frame({.maxWidth = infinity, .maxHeight = infinity});
    // The pointer leads into the session's current scan, so it is used for this pass only and not
    // kept. If it is null, the space beside the list stays empty.
    const PrivacySource* source = session.selectedSource();
    return VStack{
        {.spacing = 0},
        HStack{
            {.spacing = 0},
            View(PrivacySourceList{session}).frame({.width = listWidth}),
            ThemeLine{true},
            source ? View(PrivacySourceDetail{session, *source}).id(source->id) : View(),
        },
        PrivacyRemovalBar{session},
    };
}

View results(PrivacySession& session) {
    return VStack{{.spacing = 0}, header(session), accessCallout(session, 16), PrivacyRemovalStatus{session},
                  ThemeLine{},    traces(session)};
}

ModuleConfirmation removalConfirmation(PrivacySession& session) {
    // While nobody is being asked, the texts stay empty. Otherwise each pass would build
    // confirmationMessage(), which looks up the running browsers.
    if (!*session.isConfirming) return {session.isConfirming, {}, "trash", {}};
    return {session.isConfirming,
            {localized("Remove these %lld traces permanently?", session.marked->size()), session.confirmationMessage(),
             localized("Remove")},
            "trash",
            [&session] { session.remove(); }};
}

// Without a guide for this browser, the dialog falls back to the source's own name and shows no
// steps.
ConfirmationTexts guideTexts(const PrivacySource& source) {
    const auto guide = BrowserCleanup::of(source);
    const std::string name = guide ? guide->browser : source.name;
    return {localized("Clear it in %@", name), guide ? guide->steps : "", localized("Open %@", name)};
}

/// Only the user can end the wait: by quitting the browser, or with Cancel.
ModuleSheet quitSheet(PrivacySession& session) {
    // Whether the sheet shows is worked out from the session, and the setter does nothing, so
    // closing it has to go through a change in the session. Where the app may ask browsers to quit
    // by itself, needsFolderGrants() is false and the sheet stays away.
    return {{[&session] { return session.access.needsFolderGrants() && PrivacyQuitSheet{session}.app(); }, [](bool) {}},
            [&session] { return View(PrivacyQuitSheet{session}); }};
}

} // namespace

View PrivacyRootView::body(Context&) const {
    // The closures below capture the session itself, which lives as long as the app, and not this
    // view, which may be gone when they run.
    auto& shared = session;
    // Browsers and System Settings may have changed meanwhile what can be read.
    const auto scanAgain = [&shared] {
        // The first scan is left to the user: without an earlier result, appearing or becoming
        // active does nothing. Calls during a scan or a removal are dropped by startScan().
        if (shared.scan()) shared.startScan();
    };
    return View(ModuleScanFlow{.isIdle = !session.scan() && !session.isScanning(),
                               .isBusy = session.isScanning(),
                               .start = startScreen(session),
                               .scanning = scanning(),
                               .results = results(session)})
        .modifier(removalConfirmation(session))
        .modifier(ModuleItemConfirmation<PrivacySource>{
            session.cleanupGuideSource, guideTexts, "globe",
            [&shared](const PrivacySource& source) { shared.openBrowser(source); }})
        .modifier(quitSheet(session))
        .modifier(ModuleNotice{session.removalNotice, "exclamationmark", localized("OK")})
        .onAppear(scanAgain)
        .onAppActive(scanAgain);
}

} // namespace norvale
