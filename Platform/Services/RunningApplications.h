#pragma once

#include <chrono>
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
    /// Tells it from a later program that got its process number (see ProcessList::startTime).
    std::chrono::milliseconds startTime{};

    bool operator==(const RunningApplication&) const = default;
};

/// The apps that the user has open, this one included, in the order in which they were started.
std::vector<RunningApplication> runningApplications();

/// The open app with this process number; nothing when the number belongs to no app of the user's.
std::optional<RunningApplication> runningApplication(pid_t pid);

} // namespace mac
