/*
 * Declares the log calls for the steps of a scan: the listed apps, their sizes, their related
 * files and the leftovers. The calls after the first also take how long the work took.
 */
#pragma once

#include "AppFindings.h"

#include <AccessKit/HomeAccessState.h>
#include <UninstallerKit/AppInventory.h>

#include <chrono>
#include <string>
#include <vector>

/// What a scan writes into the log.
namespace norvale::ScanLog {

using Duration = std::chrono::nanoseconds;

void apps(const AppInventoryResult& result, HomeAccessState homeAccess);
void appSizes(const AppFindings& findings, Duration duration);
void related(const AppFindings& findings, const std::vector<std::string>& unreadableLocations, Duration finding,
             Duration total);
void leftovers(const AppFindings& findings, Duration measuring);

} // namespace norvale::ScanLog
