#pragma once

#include <LaunchdKit/LaunchdActionResult.h>
#include <LaunchdKit/LaunchdOwnership.h>

#include <cstdint>
#include <optional>
#include <string>

namespace norvale {

/// A launchd job that belongs to an app.
struct LaunchdService {
    enum class Scope : std::uint8_t {
        user,  ///< the user's login session
        system ///< needs the helper
    };

    std::string label;
    Scope scope = Scope::user;
    std::string source; ///< the job's property list, or the helper app that opens at login
    LaunchdOwnership ownership;
    std::optional<std::string> appPath; ///< the app whose uninstall brought it in

    bool operator==(const LaunchdService&) const = default;

    mac::Json toJson() const;
    static std::expected<LaunchdService, std::string> fromJson(const mac::Json& json);
};

/// What became of a service during an uninstall.
struct ServiceStopOutcome {
    LaunchdService service;
    LaunchdActionResult result;
    std::optional<LaunchdActionResult> restart; ///< when it was to be started again

    bool operator==(const ServiceStopOutcome&) const = default;
};

} // namespace norvale
