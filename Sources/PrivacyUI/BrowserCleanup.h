#pragma once

#include <PrivacyKit/PrivacySource.h>

#include <optional>
#include <string>

namespace norvale {

/// How the user clears data in the browser itself, where the app doesn't remove it.
struct BrowserCleanup {
    std::string browser; ///< "Chrome"
    std::string steps;
    std::optional<std::string> page; ///< the address of the browser's own clear-data page

    /// Nothing for a place that is no browser.
    static std::optional<BrowserCleanup> of(const PrivacySource& source);
};

} // namespace norvale
