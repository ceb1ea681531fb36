#pragma once

#include <MaintenanceKit/MaintenanceReport.h>

#include <optional>
#include <string>

/// The maintenance tasks that need root, done with the system's own tools. They block.
namespace norvale::RootMaintenance {

MaintenanceReport run(const MaintenanceRequest& request);

/// What the check of a volume found, read from what the tool left behind. Nothing when the volume is fine.
std::optional<std::string> verifyVolumeProblem(int status, const std::string& output);

} // namespace norvale::RootMaintenance
