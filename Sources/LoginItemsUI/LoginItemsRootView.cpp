/*
 * Lays out the whole screen: header, optional intro, callouts for missing access, the last
 * switch's notice, and then the table or a spinner. It keeps no state of its own but reads the
 * session and sends clicks back to it. The first scan has to be started from outside or by the app
 * becoming active; until it ends, the spinner stands in for the table. The dialogs for removals
 * and switch problems are attached here, around everything.
 */
#include "LoginItemsRootView.h"

#include "LoginItemSwitch.h"
#include "LoginItemTable.h"
#include "LoginItemTexts.h"

#include <CommonUI/Callout.h>
#include <CommonUI/ExportMenu.h>
#include <CommonUI/ModuleHeader.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeLine.h>
#include <Text/Localized.h>
#include <Views/Progress.h>

namespace norvale {

namespace {

// The summary counts the whole scan, while export covers the rows that the search leaves. That is
// why export is disabled when no row is visible, even if the scan found items.
View header(LoginItemsSession& session, const std::string& title, const View& viewPicker) {
    const View settings = View(Button(localized("Open System Settings"), [&session] { session.openSystemSettings(); }))
                              .buttonStyle(PillButtonStyle{})
                              .help(localized("Turn items on or off in System Settings."));
    return ModuleHeader{
        .title = title,
        .summary = LoginItemTexts::summary(session.scan()),
        .scan = ModuleScan{.isBusy = session.isSearching(),
                           .help = localized("Looks for login items again."),
                           .action = [&session] { session.refresh(); }},
        .controls = HStack{{.spacing = 10}, viewPicker, ModuleSearchField{session.searchText, localized("Search")}},
        .actions =
            HStack{{.spacing = 10},
                   settings,
                   ExportMenu{.formats = {ExportFormat::csv, ExportFormat::rtf},
                              .disabled = !session.hasVisibleRows(),
                              .help = localized("Save the list shown as a spreadsheet (CSV) or a document (RTF)"),
                              .exportAs = [&session](auto format) { session.exportAs({}, format); }}}};
}

/// A line between the header and the list.
View notice(const View& content) {
    // Padding is added below but not above, so several notices in a row stand 16 apart instead of
    // 32. The frame comes first, so that the content fills the width inside the padding.
    return content.frame({.maxWidth = infinity, .alignment = Alignment::leading})
        .padding({.horizontal = 16})
        .padding({.bottom = 16});
}

View accessCallout(const std::string& symbol, const std::string& text, std::function<void()> grant) {
    return notice(Callout{symbol, text, localized("Grant Access…"), Callout::ButtonKind::secondary, std::move(grant)});
}

} // namespace

View LoginItemsRootView::body(Context&) const {
    auto& shared = session;
    // Stays on screen until another switch is started or ends with nothing to say.
    const auto& switchNotice = session.switchNotice();
    const bool isHomeMissing = session.access.homeAccess() == HomeAccessState::missing;
    // The spinner shows before the first result only. Later scans leave the old result in place,
    // so the table doesn't vanish on each refresh. The refresh when the app becomes active picks
    // up changes the user made in System Settings meanwhile.
    return VStack{
        {.spacing = 0},
        header(session, title, viewPicker),
        when(intro.has_value(), [&] { return notice(Text(*intro).foreground(Theme::textSecondary)); }),
        when(isHomeMissing,
             [&] {
                 // The session scans again only if access was really granted, so a cancelled
                 // request leaves the callout and the list as they are.
                 return accessCallout("folder.badge.questionmark",
                                      localized("Background items in your Home folder are not shown without access to "
                                                "your Home folder."),
                                      [&shared] { shared.grantHomeAccess(); });
             }),
        when(session.needsDiskAccess(),
             [&] {
                 // needsDiskAccess is worked out in refresh, not on each drawing. The callout
                 // therefore goes away with the refresh that follows a successful grant.
                 return accessCallout("internaldrive",
                                      localized("Items inside apps and items you turned off are not shown without "
                                                "access to your startup disk (the same access Disk Anatomy uses)."),
                                      [&shared] { shared.grantDiskAccess(); });
             }),
        when(switchNotice.has_value(),
             [&] { return notice(Label(*switchNotice, "info.circle").accessibility({.bringsNews = true})); }),
        ThemeLine{},
        session.scan() ? View(LoginItemTable{session})
                       : View(Spinner(32)).frame({.maxWidth = infinity, .maxHeight = infinity}),
    }
        .frame({.maxWidth = infinity, .maxHeight = infinity})
        .onAppActive([&shared] { shared.refresh(); })
        .modifier(LoginItemRemovalConfirmation{session})
        .modifier(LoginItemSwitchProblemAlert{session});
}

} // namespace norvale
