#pragma once

namespace norvale {

/// The privileged helper as a cleanup scan sees it.
enum class HelperAccess {
    unsupported, ///< this edition has none
    notInstalled,
    enabled,
};

/// What the app may do at the moment a scan begins.
struct AccessSnapshot {
    bool homeGranted = false;
    bool fullDiskGranted = false;
    HelperAccess helper = HelperAccess::unsupported;
    bool userTempGranted = false; ///< the temporary folder of Claude Code
};

} // namespace norvale
