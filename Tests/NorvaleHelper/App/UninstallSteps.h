#pragma once

#include <HelperClient/HelperController.h>

#include <string>
#include <vector>

/// Uninstalling and putting back as the app does it, step by step, but without windows.
namespace norvale::UninstallSteps {

/// Removes the apps of these names with all their files. Answers what did not work.
mac::Task<mac::Json> uninstall(HelperController& helper, std::vector<std::string> names);
/// Puts the latest uninstall back. Answers what did not work.
mac::Task<mac::Json> putBack(HelperController& helper);

} // namespace norvale::UninstallSteps
