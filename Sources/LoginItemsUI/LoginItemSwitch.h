#pragma once

#include "LoginItemsSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Turns one item on and off, as far as the app may. A screen that shows it outside of `LoginItemsRootView` needs the
/// two dialogs around it:
///
///     .modifier(LoginItemRemovalConfirmation{session}).modifier(LoginItemSwitchProblemAlert{session})
struct LoginItemSwitch {
    LoginItemsSession& session;
    LoginItem item;
    View body(Context& context) const;
};

/// Asks before an app is taken off "Open at Login" for good.
struct LoginItemRemovalConfirmation {
    LoginItemsSession& session;
    View body(View screen, Context& context) const;
};

/// Tells when an item couldn't be switched, or not yet.
struct LoginItemSwitchProblemAlert {
    LoginItemsSession& session;
    View body(View screen, Context& context) const;
};

/// Marks what came within the last days.
struct NewBadge {
    View body(Context& context) const;
};

} // namespace norvale
