#pragma once

#include <cstdint>
#include <string>

namespace norvale {

/// Whether the privileged helper can take part.
enum class HelperOption : std::uint8_t {
    unavailable, ///< this edition has none
    notReady,    ///< not installed, not allowed or not answering
    ready
};

/// The circumstances that decide what can be uninstalled, at one moment.
struct UninstallContext {
    std::string home;
    bool isSandboxed = false; ///< the app reaches only the folders that the user granted
    bool fullDiskAccessDenied = false;
    bool hasApplicationsAccess = true;
    std::string ownBundle; ///< the running app
    HelperOption helper = HelperOption::unavailable;

    bool operator==(const UninstallContext&) const = default;
};

} // namespace norvale
