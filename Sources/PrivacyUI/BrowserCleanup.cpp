/*
 * Picks the instructions for clearing data by hand from the bundle ID of a source.
 */
#include "BrowserCleanup.h"

#include <Text/Localized.h>

namespace norvale {

// The bundle ID must match exactly, including case. A source without one, or with that of another
// browser, gets nothing. Only Chrome's answer has a page to open; for Safari the steps must be
// enough by themselves.
std::optional<BrowserCleanup> BrowserCleanup::of(const PrivacySource& source) {
    using mac::localized;
    if (source.bundleID == "com.google.Chrome")
        return BrowserCleanup{"Chrome",
                              localized("When Chrome opens, press Shift-Command-Delete (⇧⌘⌫). Chrome then shows its "
                                        "Delete Browsing Data window."),
                              "chrome://settings/clearBrowserData"};
    if (source.bundleID == "com.apple.Safari")
        return BrowserCleanup{"Safari",
                              localized("When Safari opens, choose Clear History… in the History menu. It also removes "
                                        "cookies and website data. For website data only, use Manage Website Data… in "
                                        "Safari Settings > Privacy."),
                              std::nullopt};
    return std::nullopt;
}

} // namespace norvale
