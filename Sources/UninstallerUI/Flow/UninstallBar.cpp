/*
 * Draws the bar below the tables, with a summary of the selection, an optional notice, the button
 * for the history and the main action. UninstallBar fills it for apps; selectionBar takes the
 * texts and the action from its caller, so another section can use it as well.
 */
#include "UninstallBar.h"

#include "Notes.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/ModuleHistoryButton.h>
#include <CommonUI/ThemeFont.h>
#include <CommonUI/ThemedBottomBar.h>
#include <Text/Localized.h>

namespace norvale {

View selectionBar(const std::string& selected, View notice, UninstallerSession& session, View action) {
    // The buttons keep their full width, so in a narrow window it is the text on the left that
    // shrinks, down to 0.7 of its size.
    return ThemedBottomBar{{
        Text(selected).monospacedDigits().foreground(Theme::textSecondary).lineLimit(1).minimumScale(0.7),
        Spacer(),
        notice,
        View(RecentlyUninstalledButton{session}).fixedSize(),
        action.fixedSize(),
    }};
}

View UninstallBar::body(Context&) const {
    // Apps that can't go now are not counted, so a marked app that becomes locked can bring this
    // back to 0 and disable the button.
    const auto count = session.appChoices.apps().size();
    const std::string selected =
        count == 0 ? localized("Select apps to uninstall")
                   : localized("%lld apps selected · %@", count, ByteText::string(session.appChoices.bytes()));
    const View notice = when(session.listChangedNotice(), [] {
        return SymbolNote{"arrow.clockwise",
                          localized("The app list changed and was refreshed. Check your selection, then uninstall "
                                    "again."),
                          true};
    });
    // Marking an app isn't enough: the button also waits until the files are found and no
    // comparison is going on.
    const bool isReady = count > 0 && session.scan.filesReady() && !session.scan.isComparing();
    return selectionBar(selected, notice, session,
                        Button(localized("Uninstall…"), [&owner = session] { owner.beginUninstall(); })
                            .buttonStyle(VividButtonStyle{PillSize::large})
                            .disabled(!isReady));
}

View RecentlyUninstalledButton::body(Context&) const {
    // Both flows must be at rest. An open question or a result not yet closed also blocks the
    // history, not just a removal in progress.
    const bool isFree =
        session.uninstall.stage() == UninstallStage::none && session.leftoverRemoval.stage() == LeftoverStage::none;
    const View button = ModuleHistoryButton{localized("Recently Uninstalled"), PillSize::large,
                                            [&owner = session] { owner.isHistoryPresented = true; }};
    return button.help(localized("Apps you uninstalled with Norvale; put them back while they are in the Trash."))
        .disabled(!isFree);
}

} // namespace norvale
