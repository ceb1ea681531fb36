#pragma once

#include <AccessKit/AccessStore.h>
#include <CommonUI/Views.h>

#include <functional>

namespace norvale {

/// Welcomes the user and says which access the app needs, with the buttons that give it.
struct AccessOnboardingView {
    AccessStore& access;
    std::function<void()> onContinue;

    View body(Context& context) const;

    /// Until the user has gone on once, and whenever the access to the home folder is missing.
    static bool needsOnboarding(const AccessStore& access);
    static void rememberCompletion();
};

} // namespace norvale
