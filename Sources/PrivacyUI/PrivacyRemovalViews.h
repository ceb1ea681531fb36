#pragma once

#include "PrivacySession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// Below the results: how much is checked, and the way to remove it.
struct PrivacyRemovalBar {
    PrivacySession& session;
    View body(Context& context) const;
};

/// Above the results: the removal that runs, or how the last one went.
struct PrivacyRemovalStatus {
    PrivacySession& session;
    View body(Context& context) const;
};

/// Asks the user to quit a browser, for the edition that can't do that itself.
struct PrivacyQuitSheet {
    PrivacySession& session;
    /// The browser that the removal waits for, if it does.
    std::optional<OpenApp> app() const;
    View body(Context& context) const;
};

} // namespace norvale
