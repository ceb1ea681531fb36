#pragma once

#include "CleanupSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The bar below the results and the review: what is selected, and the button that cleans it.
struct CleanBar {
    CleanupSession& session;
    bool showsReviewButton;
    /// Whether the user is being asked; see CleanConfirmation.
    Binding<bool> confirmClean;
    View body(Context& context) const;
};

/// Asks before anything is cleaned: `.modifier(CleanConfirmation{session, confirmClean})` around the whole screen.
struct CleanConfirmation {
    CleanupSession& session;
    Binding<bool> isPresented;
    View body(View screen, Context& context) const;
};

} // namespace norvale
