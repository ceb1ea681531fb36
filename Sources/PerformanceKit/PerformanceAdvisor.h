#pragma once

#include "Findings.h"

/// The rules that say what of a measurement is worth telling.
namespace norvale::PerformanceAdvisor {

/// The apps that strain the Mac, the largest memory first. `excludedID` is this app.
std::vector<HeavyApp> heavyApps(const PerformanceSnapshot& snapshot, const std::string& excludedID);

/// The features of macOS that use a part worth mentioning, and can be turned off.
std::vector<FeatureLoad> notableFeatures(const PerformanceSnapshot& snapshot);

std::vector<PerformanceWarning> warnings(const PerformanceSnapshot& snapshot, mac::Date now);

} // namespace norvale::PerformanceAdvisor
