/*
 * Draws the helper's state as a card with buttons for the controller's actions. Each time it is
 * built, the card reads status, ping state and last result from the controller; the buttons only
 * call the controller and keep nothing here. A refresh is requested when the card appears.
 */
#include "HelperDebugCard.h"

#include "DebugCard.h"

#include <Text/Localized.h>

namespace norvale {

// Maps a status to symbol, color and text. For example, enabled gives the green check mark and
// "Installed".
HelperDebugCard::StatusLook HelperDebugCard::look(HelperController::Status status) {
    using enum HelperController::Status;
    switch (status) {
    case waitingForApproval: return {"clock.fill", Color::orange, "Waiting for approval in System Settings"};
    case enabled: return {"checkmark.circle.fill", Color::green, "Installed"};
    case notFound: return {"xmark.circle.fill", Color::secondary, "Not found in the app bundle"};
    case unknown: return {"xmark.circle.fill", Color::secondary, "Unknown"};
    // Leaves the switch for the return below, which also serves a value outside the enum.
    case notInstalled: break;
    }
    return {"xmark.circle.fill", Color::secondary, "Not installed"};
}

View HelperDebugCard::body(Context&) const {
    // The actions copy this pointer. Naming the member helper in them would capture the card
    // itself, which may be gone when a button is pressed; the controller has to outlive them.
    HelperController* controller = &helper;
    auto [symbol, color, text] = look(helper.status());
    auto button = [](const char* title, std::function<void()> action) {
        return Button(localized(title), std::move(action));
    };
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 12},
        Text(localized("Privileged Helper")).font(Font::headline),
        HStack{{.spacing = 8}, Symbol(symbol).foreground(color), Text(text)},
        Text(helper.helperIdentifier()).textSelectable().font(Font::caption).foreground(Color::secondary),
        HStack{
            {.spacing = 8},
            button("Install", [=] { controller->install(); })
                .disabled(helper.status() == HelperController::Status::enabled),
            button("Uninstall", [=] { controller->uninstall(); })
                .disabled(helper.status() == HelperController::Status::notInstalled),
            button("Open Login Items", [] { HelperController::openLoginItemsSettings(); }),
            button("Ping", [=] { controller->ping(); }).disabled(helper.isPinging()),
            button("Refresh", [=] { controller->refresh(); }),
        },
        when(helper.lastResult().has_value(),
             [&] {
                 // The result is dereferenced inside the lambda, because a plain argument would be
                 // evaluated even when there is none.
                 return Text(*helper.lastResult()).textSelectable().font(Font::callout).foreground(Color::secondary);
             }),
    }
        .modifier(DebugCard{})
        .onAppear([=] { controller->refresh(); });
}

} // namespace norvale
