/*
 * Stands in for a group that couldn't be scanned, telling the user why and offering one button
 * that helps. advice() picks texts, button style and action from the group's status and from what
 * the session and access store say now; body() lays them out. The status dates from the last scan,
 * so the two can differ once access has been granted.
 */
#include "LockedGroupView.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <CommonUI/ThemeFont.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

// Empty instructions mean that there are none, and body() then leaves out their line. The action
// runs only on a press, long after advice() has returned.
struct Advice {
    std::string reason, instructions, buttonTitle;
    ButtonStyle style;
    std::function<void()> action;
};

// The order of the tests matters: where a status has two answers, the narrower case comes first
// and the general one catches the rest.
Advice advice(GroupStatus::Kind status, CleanupSession& session) {
    using enum GroupStatus::Kind;
    // The actions below capture the store that this reference names, not the local name, so they
    // stay valid after the return.
    AccessStore& access = session.access;
    // Were this tested after the plain needsHelper case, the user would be offered to install a
    // helper that is already switched on.
    if (status == needsHelper && session.isHelperNotStarted())
        return {HelperNotStartedCallout::title(),
                HelperNotStartedCallout::instructions() + " " + localized("Then scan again."),
                HelperNotStartedCallout::buttonTitle(), PillButtonStyle{},
                HelperNotStartedCallout::openLoginItemsSettings};
    if (status == needsHelper)
        return {localized("This location needs the Norvale helper, which runs with administrator rights."),
                localized("Turn it on once in System Settings, then scan again."), localized("Install Helper…"),
                PlainActionButtonStyle{}, [&session] { session.installHelper(); }};
    if (status == needsTempAccess)
        return {localized("Claude Code keeps its session files in a system folder that needs your permission."),
                localized("Allow access once, then scan again."), localized("Grant Access…"), PlainActionButtonStyle{},
                [&access] { access.grantClaudeTempAccess(); }};
    // Access was missing during the scan but has been granted since, so only a new scan is needed,
    // not another trip to System Settings.
    if (status == needsFullDiskAccess && access.fullDiskAccess() == FullDiskAccessState::granted)
        return {localized("Not scanned"), "", localized("Scan Again"), PillButtonStyle{},
                [&session] { session.startScan(); }};
    if (status == needsFullDiskAccess)
        return {localized("This location needs Full Disk Access."), "", localized("Open System Settings"),
                PillButtonStyle{}, [&access] { access.openFullDiskAccessSettings(); }};
    // Catches each status not handled above. A new kind of status would get this Home folder text
    // until it has a branch of its own.
    return {localized("This location needs access to your Home folder."), "", localized("Grant Access…"),
            PlainActionButtonStyle{}, [&access] { access.grantHomeAccess(); }};
}

} // namespace

View LockedGroupView::body(Context&) const {
    const Advice shown = advice(status.kind, session);
    return VStack{
        {.spacing = 14},
        Symbol("lock.shield").font(Font::system(40)).foreground(Theme::textSecondary),
        Text(shown.reason).foreground(Theme::textPrimary),
        when(!shown.instructions.empty(), [&] { return Text(shown.instructions).foreground(Theme::textSecondary); }),
        Button(shown.buttonTitle, shown.action).buttonStyle(shown.style),
    }
        .font(ThemeFont::body)
        .multilineAlignment(HorizontalAlignment::center)
        .padding(24)
        .frame({.maxWidth = infinity, .maxHeight = infinity})
        .accessibility({.ownsControls = true});
}

} // namespace norvale
