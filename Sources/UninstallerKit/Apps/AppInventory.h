#pragma once

#include "InstalledApp.h"

#include <FileScanKit/ScanIssue.h>

#include <functional>
#include <string>
#include <vector>

namespace norvale {

/// A folder in which apps are searched. At a depth of 1 only its own items count.
struct AppSearchRoot {
    std::string url; ///< its path
    int maxDepth = 1;

    bool operator==(const AppSearchRoot&) const = default;
};

struct AppInventoryResult {
    std::vector<InstalledApp> apps; ///< by name, as the Finder sorts
    int skippedSymlinks = 0;        ///< links named like an app
    std::vector<std::string> unreadableRoots;
    Duration duration{};
};

/// Finds the installed apps.
///
///     auto found = AppInventory{AppInventory::defaultRoots(home)}.scan(AppUsage::lastUsedDate);
struct AppInventory {
    using LastUsed = std::function<std::optional<mac::Date>(const std::string& path)>;

    std::vector<AppSearchRoot> roots;

    /// "/Applications" and the user's own "Applications".
    static std::vector<AppSearchRoot> defaultRoots(const std::string& home);

    /// Reads every app's property list: for workers. Follows no links and doesn't look into apps.
    AppInventoryResult scan(const LastUsed& lastUsed) const;
};

} // namespace norvale
