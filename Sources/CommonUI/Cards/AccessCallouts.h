#pragma once

#include <AccessKit/AccessStore.h>

#include "Views.h"

namespace norvale {

/// Says what a scan left out for want of Full Disk Access, and opens the settings for it. Once the access is there, it
/// offers to scan again.
struct FullDiskAccessCallout {
    std::string text;
    const AccessStore& access;
    /// "Open Settings…" unless told.
    std::string buttonTitle = {};
    /// Without it, the button always opens the settings.
    std::function<void()> scanAgain = {};
    View body(Context& context) const;
};

/// Shown when the user has allowed the helper but it doesn't start.
struct HelperNotStartedCallout {
    bool thenScanAgain;
    View body(Context& context) const;

    // For screens that say the same in their own way.
    static std::string title();
    static std::string instructions();
    static std::string buttonTitle();
    static void openLoginItemsSettings();
};

} // namespace norvale
