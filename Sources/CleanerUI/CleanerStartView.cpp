/*
 * Builds the screen that starts a scan, from what the access store says at the moment. Missing
 * Home access adds a callout and disables the Scan button, while denied Full Disk Access only adds
 * a callout, since a scan can still run without it. The scan itself belongs to the session.
 */
#include "CleanerStartView.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/Callout.h>
#include <CommonUI/ModuleStartScreen.h>
#include <CommonUI/ScanOrb.h>
#include <Text/Localized.h>

namespace norvale {

View CleanerStartView::body(Context&) const {
    // A local reference lets the callout's button capture the store itself, so its action doesn't
    // depend on this view.
    AccessStore& access = session.access;
    const bool needsHome = access.homeAccess() == HomeAccessState::missing;
    // Only an outright denial shows the callout; any other state, granted or not, leaves it out.
    const bool lacksFullDisk = access.fullDiskAccess() == FullDiskAccessState::denied;
    return ModuleStartScreen{
        "sparkles",
        localized("Cleanup"),
        localized("Find caches, logs and other junk that take up space on your Mac."),
        {
            when(needsHome,
                 [&] {
                     return Callout{"folder.badge.questionmark",
                                    localized("Norvale needs access to your Home folder to find junk."),
                                    localized("Grant Access…"), Callout::ButtonKind::plain,
                                    [&access] { access.grantHomeAccess(); }};
                 }),
            Button(localized("Scan"), [&session = session] { session.startScan(); })
                .buttonStyle(ScanOrbButtonStyle{})
                .disabled(needsHome)
                .padding({.vertical = 12}),
            when(lacksFullDisk,
                 [&] {
                     return FullDiskAccessCallout{
                         localized("Full Disk Access is off. The Trash, Mail attachments and app caches, including "
                                   "Apple’s, need it."),
                         access, localized("Open System Settings")};
                 }),
        },
    };
}

} // namespace norvale
