#include "UninstallerBanners.h"

#include <CommonUI/AccessCallouts.h>
#include <CommonUI/Callout.h>
#include <Text/Localized.h>

namespace norvale {
namespace {

bool isMissing(HomeAccessState state) { return state == HomeAccessState::missing; }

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
    return isMissing(session.access.homeAccess()) || (session.helper && !session.helper->isHelperReady()) ||
           isMissing(session.access.applicationsAccess());
}

View UninstallerBanners::body(Context&) const {
    if (!apply(session)) return {};
    return VStack{
        {.spacing = 12},
        when(isMissing(session.access.homeAccess()),
             [&] {
                 return Callout{"folder.badge.questionmark",
                                localized("Apps in your Home folder and their related files are not shown without "
                                          "access to your Home folder."),
                                localized("Grant Access…"), Callout::ButtonKind::secondary,
                                [&owner = session] { owner.grantHomeAccessAndScan(); }};
             }),
        helperBanner(session.helper),
        when(isMissing(session.access.applicationsAccess()),
             [&] {
                 return Callout{"lock.open",
                                localized("To move apps in the Applications folder to the Trash, Norvale needs access "
                                          "to that folder."),
                                localized("Grant Access…"), Callout::ButtonKind::secondary,
                                [&access = session.access] { access.grantApplicationsAccess(); }};
             }),
    };
}

} // namespace norvale
