#pragma once

#include <optional>
#include <set>
#include <string>

namespace norvale {

/// The programs that were running at one moment, by their paths.
struct RunningPrograms {
    std::set<std::string> paths;

    static RunningPrograms current();

    /// Of an app, any program in its "Contents/MacOS" counts.
    bool isRunning(const std::string& program) const;
};

/// Who signed a program, as the certificate names them: "Example Corp".
std::optional<std::string> developerName(const std::string& program);
/// The same for the certificate's name: "Developer ID Application: Example Corp (ABCDE12345)".
std::optional<std::string> developerIn(const std::string& certificate);

} // namespace norvale
