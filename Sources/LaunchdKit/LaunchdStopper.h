#pragma once

#include "LaunchdActionResult.h"
#include "LaunchdControlling.h"
#include "LaunchdOwnership.h"

#include <string>

namespace norvale::LaunchdStopper {

/// Unloads a job after making sure that it is the owner's. Whether it worked is decided by what launchd knows
/// afterwards.
LaunchdActionResult stop(const std::string& label, LaunchdDomain domain, const LaunchdOwnership& ownership,
                         LaunchdControlling& launchd);

/// Loads a job from its property list, unless it is loaded already.
LaunchdActionResult start(const std::string& label, const std::string& plist, LaunchdDomain domain,
                          LaunchdControlling& launchd);

} // namespace norvale::LaunchdStopper
