/*
 * Turns two kinds of missing access into a Callout with one button: Full Disk Access that isn't
 * granted, and a helper that is on but didn't start. Each body picks the sentence, button title
 * and action, and leaves the layout to Callout.
 */
#include "AccessCallouts.h"

#include <Services/Workspace.h>
#include <Text/Localized.h>

#include "Callout.h"

namespace norvale {

View FullDiskAccessCallout::body(Context&) const {
    // Needs both the callback and the granted state; with access but no callback, the settings
    // button stays.
    if (scanAgain && access.fullDiskAccess() == FullDiskAccessState::granted)
        return Callout{"lock.shield", text, localized("Scan Again"), Callout::ButtonKind::secondary, scanAgain};
    // The lambda holds a reference to the store, not to this struct, so the store has to outlive
    // the button.
    return Callout{"lock.shield", text, buttonTitle.empty() ? localized("Open Settings…") : buttonTitle,
                   Callout::ButtonKind::secondary, [&store = access] { store.openFullDiskAccessSettings(); }};
}

std::string HelperNotStartedCallout::title() { return localized("Norvale's helper is on but didn't start."); }
std::string HelperNotStartedCallout::instructions() {
    return localized("Turn Norvale off and on under Allow in the Background in System Settings > General > Login Items "
                     "& Extensions.");
}
std::string HelperNotStartedCallout::buttonTitle() { return localized("Open Login Items Settings"); }

void HelperNotStartedCallout::openLoginItemsSettings() { mac::openLoginItemsSettings(); }

View HelperNotStartedCallout::body(Context&) const {
    std::string text = title() + " " + instructions();
    if (thenScanAgain) text += " " + localized("Then scan again.");
    return Callout{"exclamationmark.triangle", text, buttonTitle(), Callout::ButtonKind::secondary,
                   openLoginItemsSettings};
}

} // namespace norvale
