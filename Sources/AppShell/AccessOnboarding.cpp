/*
 * Decides whether the welcome sheet is due and lays it out. A stored flag records that the user
 * has continued once, but a missing home grant brings the sheet back whatever the flag says. The
 * view stores nothing itself: its button only calls `onContinue`, so whoever presents the sheet
 * has to call `rememberCompletion`.
 */
#include "AccessOnboarding.h"

#include "AccessPanel.h"

#include <CommonUI/ModuleSheet.h>
#include <CommonUI/PillButtons.h>
#include <Services/Settings.h>
#include <Text/Localized.h>

namespace norvale {

static constexpr std::string_view completedKey = "Onboarding.accessCompleted";

bool AccessOnboardingView::needsOnboarding(const AccessStore& access) {
    // A flag that was never stored counts as not completed, so a first run shows the sheet.
    bool isCompleted = Settings::standard().boolean(completedKey).value_or(false);
    return !isCompleted || access.homeAccess() == HomeAccessState::missing;
}

void AccessOnboardingView::rememberCompletion() { Settings::standard().setBoolean(completedKey, true); }

View AccessOnboardingView::body(Context&) const {
    View icon = Symbol("sparkles").font(Font::system(52)).foreground(ModulePalette::app.text);
    View texts = VStack{
        {.spacing = 8},
        Text(localized("Welcome to Norvale")).font(Font::title.bold()),
        Text(localized("Norvale needs a few permissions to find junk on your Mac. Nothing is removed without your "
                       "confirmation."))
            .foreground(Color::secondary)
            .multilineAlignment(HorizontalAlignment::center)
            .fixedSize(false, true),
    };
    return VStack{
        {.spacing = 20},
        icon,
        texts,
        AccessPanel{access},
        vividDefaultButton(localized("Continue"), onContinue, PillSize::large),
    }
        .padding(32)
        .frame({.width = 600})
        .modifier(ModuleSheetStyle{ModulePalette::app});
}

} // namespace norvale
