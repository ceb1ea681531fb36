/*
 * Draws the control for a login item and the dialogs that go with it. The item's control kind
 * decides between a lock, a removal button and a small switch. The switch calls the session at
 * once, while the button merely sets removalRequest, and the confirmation leads from there to
 * switchItem. The outcome comes back through the session, as pendingState and switchProblem.
 */
#include "LoginItemSwitch.h"

#include "LoginItemTexts.h"

#include <CommonUI/ModuleDialogs.h>
#include <CommonUI/PillButtons.h>
#include <CommonUI/Theme.h>
#include <Text/Localized.h>

namespace norvale {

namespace {

/// The small size that fits into rows.
View miniSwitch(LoginItemsSession& session, const LoginItem& item) {
    // A requested state wins over the scanned one, so the switch stays where the user put it until
    // a scan shows the outcome. Without a request, any state but off counts as on.
    const Binding<bool> isOn(
        [&session, item] { return session.pendingState(item.id).value_or(item.state != LoginItemState::off); },
        [&session, item](bool on) { session.switchItem(item, on); });
    // The frame shrinks by the same factor as the drawing: 38 × 22 becomes 26.6 × 15.4.
    constexpr double scale = 0.7;
    return View(Toggle("", isOn))
        .toggleStyle(SwitchToggleStyle{})
        .accessibilityLabel(item.name)
        .scale(scale)
        .frame(38 * scale, 22 * scale);
}

/// For an app that can be taken off the list, but not added again from here.
View removalButton(LoginItemsSession& session, const LoginItem& item) {
    if (item.state == LoginItemState::off)
        return View(Button(localized("Add Back…"), [&session, item] { session.addBackInSystemSettings(item); }))
            .help(localized("Opens System Settings and shows %@ in Finder. Click + under Open at Login and choose it.",
                            item.name));
    return View(Button(localized("Remove"), [&session, item] { session.removalRequest = item; }))
        .help(localized("Stops %@ from opening when you log in. You can add it back in System Settings.", item.name));
}

} // namespace

View LoginItemSwitch::body(Context&) const {
    if (item.control.kind == LoginItemControl::Kind::locked)
        return Symbol("lock.fill")
            .font(Font::caption)
            .foreground(Color::secondary)
            .frame({.width = 26})
            .help(explanation(item.control.lock));
    const bool isRemoveOnly = item.control.kind == LoginItemControl::Kind::removeOnly;
    // The pending state is kept by item id, so all copies of an item are disabled together.
    // switchItem would ignore a second request anyway.
    return (isRemoveOnly ? removalButton(session, item).buttonStyle(PlainActionButtonStyle{})
                         : miniSwitch(session, item))
        .disabled(session.pendingState(item.id).has_value());
}

View LoginItemRemovalConfirmation::body(View screen, Context&) const {
    return screen.modifier(ModuleItemConfirmation<LoginItem>{
        session.removalRequest, LoginItemTexts::removal, "power",
        [&session = session](const LoginItem& item) { session.switchItem(item, false); }});
}

View LoginItemSwitchProblemAlert::body(View screen, Context&) const {
    return screen.modifier(ModuleNotice{session.switchProblem, "exclamationmark", localized("OK")});
}

// The 7 days are plain text here. Which items get the badge is decided by the ledger behind the
// session's isNew, so the two have to agree.
View NewBadge::body(Context& context) const {
    return Text(localized("New"))
        .font(Font::system(10, Weight::semibold))
        .foreground(Theme::deepInk)
        .padding({.horizontal = 6, .vertical = 1})
        .background(Capsule().fill(context[modulePalette].gradient()))
        .fixedSize()
        .help(localized("Added in the last 7 days."));
}

} // namespace norvale
