#pragma once

#include <CommonUI/ModuleNotice.h>
#include <PerformanceKit/Findings.h>

/// What the section tells the user. Pure functions, so that a test can read every sentence.
namespace norvale {

/// Why the app is heavy, and what can be done.
std::string explanation(const HeavyApp& heavy);
/// Whether opening the app again helps, and not only quitting it.
bool suggestsRestart(const HeavyApp& heavy);

std::string title(SystemFeature feature);
std::string advice(SystemFeature feature);
std::string message(const PerformanceWarning& warning);

namespace PerformancePresentation {

/// "3 days", "1 hour": whole units of the largest kind.
std::string durationText(double seconds);
/// "1.5 GB"
std::string memoryText(std::int64_t bytes);
/// "Memory is fine · 16 GB installed · Zero kB moved to disk"
std::string summary(const std::optional<SystemMemory>& memory);

/// What came of quitting an app: a line for the screen, and where that isn't enough a notice.
struct QuitReport {
    std::string notice;
    std::optional<ModuleNoticeText> problem = {};
};

/// `before` and `after` are the memory that the app used, where both were measured.
QuitReport hasQuit(const std::string& app, bool wasRestarted, std::optional<std::int64_t> before,
                   std::optional<std::int64_t> after);
QuitReport couldNotQuit(const std::string& app);
QuitReport mayStillBeOpen(const std::string& app);
QuitReport didNotOpenAgain(const std::string& app);

} // namespace PerformancePresentation

} // namespace norvale
