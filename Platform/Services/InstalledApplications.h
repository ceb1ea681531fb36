#pragma once

#include <optional>
#include <string>
#include <vector>

namespace mac {

/// An app on the disk.
struct InstalledApplication {
    std::string path; ///< "/Applications/Mail.app"
    std::optional<std::string> bundleIdentifier;

    bool operator==(const InstalledApplication&) const = default;
};

/// The folders in which apps are installed, the first one first: "/Applications", the user's own, the system's.
std::vector<std::string> applicationFolders();

/// The apps in these folders and in the folders directly inside, in the order of the folders. Reads every app's
/// Info.plist: for workers.
std::vector<InstalledApplication> installedApplications();

} // namespace mac
