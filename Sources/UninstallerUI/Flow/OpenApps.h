#pragma once

#include <Services/RunningApplications.h>
#include <UninstallerKit/UninstallPlan.h>

#include <string>
#include <vector>

/// The open apps that an uninstall has to do with.
namespace norvale::OpenApps {

/// Those that are removed, what runs inside them, and other copies of them. Never this program.
std::vector<mac::RunningApplication> of(const std::vector<UninstallJob>& jobs);

/// As the user knows the app.
std::string name(const mac::RunningApplication& app);
std::vector<std::string> names(const std::vector<mac::RunningApplication>& apps);

} // namespace norvale::OpenApps
