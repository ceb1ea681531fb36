#pragma once

#include <optional>
#include <string>

/// The root program that does for the app what only an administrator may. launchd starts it when the app first speaks
/// to it; it ends when it is replaced or told to.
namespace norvale::HelperDaemon {

[[noreturn]] void main();

/// "version=1.2 (34) built=2026-01-31 10:15:00.000"
std::string versionText(const std::optional<std::string>& executable);

} // namespace norvale::HelperDaemon
