/*
 * Puts together the section's screen from one session. Each part gets the session by reference and
 * each callback keeps such a reference, so the session must outlive the views made here. The state
 * of the scan chooses between start, progress and results; user actions go back into the session
 * and not into the views. Sheets and the notice hang on the whole flow, so they can appear over
 * whichever screen is up.
 */
#include "UninstallerRootView.h"

#include "AppDetailView.h"
#include "AppTable.h"
#include "HistoryView.h"
#include "LeftoversView.h"
#include "TableAndDetail.h"
#include "UninstallBar.h"
#include "UninstallFlowView.h"
#include "UninstallerBanners.h"
#include "UninstallerHeader.h"
#include "UninstallerTexts.h"

#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/ModuleScanFlow.h>
#include <CommonUI/ModuleSheet.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

View startScreen(UninstallerSession& session) {
    return ModuleScanStartScreen{
        .symbol = "xmark.app",
        .title = localized("Uninstaller"),
        .summary = localized("Remove applications completely, together with their related files."),
        .historyTitle = localized("Recently Uninstalled"),
        .onHistory = [&session] { session.isHistoryPresented = true; },
        .onScan = [&session] { session.scan.start(); },
        .options = UninstallerBanners{session},
    };
}

View scanningView(UninstallerSession& session) {
    return ModuleScanProgress{
        .title = localized("Scanning…"),
        .detail = UninstallerTexts::status(session),
        .stopTitle = localized("Stop"),
        .onStop = [&session] { session.scan.stop(); },
    };
}

// The wait comes before the question of the mode, so the leftovers mode too shows the busy text
// until the applications are known.
View content(UninstallerSession& session) {
    if (!session.scan.appsReady()) return busyView(localized("Looking for applications…"));
    if (session.mode == UninstallerMode::leftovers) return LeftoversView{session};
    return TableAndDetail{AppTable{session}, AppDetailView{session}, UninstallBar{session}};
}

View results(UninstallerSession& session) {
    // The padding is added inside the lambda, so it goes together with the banners when none
    // applies.
    const View banners = when(UninstallerBanners::apply(session), [&] {
        return View(UninstallerBanners{session}).padding({.horizontal = 16, .bottom = 16});
    });
    return VStack{{.spacing = 0}, UninstallerHeader{session}, banners, ThemeLine{}, content(session)};
}

} // namespace

View UninstallerRootView::body(Context&) const {
    // Has no flag of its own: the sheet is up while the stage isn't `none`. Closing it cancels,
    // and writing true does nothing.
    const Binding<bool> isUninstalling{
        [&uninstall = session.uninstall] { return uninstall.stage() != UninstallStage::none; },
        [&uninstall = session.uninstall](bool isUp) {
            if (!isUp) uninstall.cancel();
        }};
    // Builds all three screens on each call, also those that aren't shown, so each builder must
    // cope with any state of the scan.
    return View(ModuleScanFlow{
                    .isIdle = session.scan.step() == AppScan::Step::idle,
                    .isBusy = !session.scan.leftoversReady(),
                    .start = startScreen(session),
                    .scanning = scanningView(session),
                    .results = results(session),
                })
        .modifier(ModuleSheet{isUninstalling, [&owner = session] { return UninstallFlowView{owner}; }})
        .modifier(ModuleSheet{
            session.isHistoryPresented,
            [&owner = session] { return HistoryView{owner.history, [&owner] { owner.isHistoryPresented = false; }}; }})
        .modifier(ModuleNotice{session.attentionNotice, "exclamationmark", localized("OK")})
        .onAppear([&owner = session] { owner.scanAgainWithHome(); });
}

} // namespace norvale
