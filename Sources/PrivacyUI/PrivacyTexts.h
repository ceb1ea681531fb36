#pragma once

#include <PrivacyKit/PrivacyRemovalResult.h>

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What the section tells the user, as pure functions.
namespace norvale::PrivacyTexts {

std::string_view symbol(PrivacyTraceKind kind);
/// What removing this kind does.
std::string help(PrivacyTraceKind kind);
/// "12 pages", "None", "1.2 MB"; nothing when it couldn't be read.
std::optional<std::string> reading(const PrivacyTrace& trace);
/// Why a trace can't be removed.
std::string lock(const TraceLock& lock);

/// One line that names what wasn't removed and why; nothing for what was.
std::optional<std::string> problem(const PrivacyRemovalOutcome& outcome);
/// "Removed: Searches, Cookies"; nothing when nothing was.
std::optional<std::string> removed(const std::vector<PrivacyRemovalOutcome>& outcomes);
/// Below the results: how many traces are checked.
std::string checked(std::size_t count);
/// What a removal does besides. `appsToQuit`: the names of browsers that are open; `asksUser`: their user must quit
/// them, since the app can't.
std::string confirmation(const std::vector<std::string>& appsToQuit, bool asksUser, bool closesTabs);

} // namespace norvale::PrivacyTexts
