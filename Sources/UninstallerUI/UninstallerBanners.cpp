/*
 * Shows callouts for access or a helper that is missing, each with a button that starts the
 * remedy. apply() tells whether any is needed, and body() asks it first and then tests each
 * callout's condition on its own. A new callout therefore needs its condition in both, or it stays
 * hidden whenever it is the only one.
 */
#include "UninstallerBanners.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/Callout.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

bool isMissing(HomeAccessState state) { return state == HomeAccessState::missing; }

// The order matters: a helper that is installed but not started gets its own callout, and only one
// that is neither that nor ready leads to the offer to install. Without a helper object there is
// nothing to offer.
View helperBanner(UninstallHelperProvider* helper) {
    if (!helper) return {};
    if (helper->isHelperNotStarted()) return HelperNotStartedCallout{.thenScanAgain = false};
    if (helper->isHelperReady()) return {};
    return Callout{"lock.shield",
                   localized("To remove apps installed by an administrator or the App Store, and their files in "
                             "/Library, install Norvale's helper."),
                   localized("Install Helper…"), Callout::ButtonKind::secondary, [helper] { helper->installHelper(); }};
}

} // namespace

bool UninstallerBanners::apply(const UninstallerSession& session) {
    const AccessStore& access = session.environment.access;
    const auto* helper = session.environment.helper;
    // A null helper counts as nothing to say, not as one that isn't ready.
    return isMissing(access.homeAccess()) || (helper && !helper->isHelperReady()) ||
           isMissing(access.applicationsAccess());
}

View UninstallerBanners::body(Context&) const {
    if (!apply(session)) return {};
    AccessStore& access = session.environment.access;
    return VStack{
        {.spacing = 12},
        when(isMissing(access.homeAccess()),
             [&] {
                 // The button's action runs after body() has returned, so it holds the session
                 // itself and not this view.
                 return Callout{"folder.badge.questionmark",
                                localized("Apps in your Home folder and their related files are not shown without "
                                          "access to your Home folder."),
                                localized("Grant Access…"), Callout::ButtonKind::secondary,
                                [&owner = session] { owner.grantHomeAccessAndScan(); }};
             }),
        helperBanner(session.environment.helper),
        when(isMissing(access.applicationsAccess()),
             [&] {
                 return Callout{"lock.open",
                                localized("To move apps in the Applications folder to the Trash, Norvale needs access "
                                          "to that folder."),
                                localized("Grant Access…"), Callout::ButtonKind::secondary,
                                [&access] { access.grantApplicationsAccess(); }};
             }),
    };
}

} // namespace norvale
