#pragma once

#include <optional>
#include <string>
#include <sys/types.h>
#include <vector>

namespace mac {

/// An open app.
struct RunningApplication {
    pid_t pid = 0;
    std::optional<std::string> bundleIdentifier;
    std::optional<std::string> localizedName;
    std::string bundlePath; ///< "/Applications/Mail.app"
    std::string executablePath;
    /// Whether it shows in the Dock.
    bool isRegular = true;

    bool operator==(const RunningApplication&) const = default;
};

/// The apps that the user has open, this one included, in the order in which they were started.
std::vector<RunningApplication> runningApplications();

} // namespace mac
