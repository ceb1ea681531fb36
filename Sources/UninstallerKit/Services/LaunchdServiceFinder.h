#pragma once

#include "LaunchdService.h"
#include "UninstallPlan.h"

#include <optional>
#include <string>
#include <vector>

/// Finds the launchd jobs that an uninstall touches. Reads files: for workers.
namespace norvale::LaunchdServiceFinder {

/// Each service once. What an app carries inside is left alone while another copy of it stays installed.
std::vector<LaunchdService> services(const UninstallPlan& plan, const std::string& home);

/// The jobs whose property lists are among the files to remove.
std::vector<LaunchdService> folderServices(const std::vector<DeletionRequest>& requests, const std::string& home,
                                           const std::optional<std::string>& appPath = {});

/// The agents, daemons and login items inside an app.
std::vector<LaunchdService> inAppServices(const InstalledApp& app);

} // namespace norvale::LaunchdServiceFinder
