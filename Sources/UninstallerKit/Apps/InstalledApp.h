#pragma once

#include "AppSource.h"

#include <Data/Dates.h>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// Whose rights removing an app takes.
enum class AppOwnership : std::uint8_t {
    user,      ///< the user can write the app and the folder that holds it
    needsAdmin ///< he can't write one of them
};

/// An app in one of the application folders. What its property list doesn't say is absent.
struct InstalledApp {
    std::string url; ///< its path
    std::optional<std::string> bundleIdentifier;
    std::string name; ///< the file name without ".app"
    std::optional<std::string> version;
    AppSource source = AppSource::other;
    AppOwnership ownership = AppOwnership::user;
    std::optional<mac::Date> lastUsed;
    /// As the app calls itself; may repeat `name`.
    std::vector<std::string> alternateNames;
    std::optional<std::string> executableName;

    /// The key of the app in every table.
    const std::string& path() const { return url; }
    const std::string& id() const { return url; }
    bool isApple() const { return bundleIdentifier && bundleIdentifier->starts_with("com.apple."); }

    bool operator==(const InstalledApp&) const = default;
};

} // namespace norvale
