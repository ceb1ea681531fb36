#pragma once

#include "AppLoad.h"

#include <unordered_map>
#include <vector>

/// Which processes make up an app. Pure functions.
namespace norvale::AppGrouping {

using ProcessTable = std::unordered_map<pid_t, ProcessLoad>;

/// The app that a process belongs to: the one it lies in, or the one that started it, through any number of helpers,
/// tools and shells. A program of nobody's is known by its own path.
std::string appKey(const ProcessLoad& process, const ProcessTable& processes);

/// The largest memory first. `ownBundle` is this app, which doesn't quit itself.
std::vector<AppLoad> appLoads(const ProcessTable& processes, const std::vector<OpenApp>& openApps,
                              const std::string& ownBundle);

/// The open apps that couldn't be measured, by name.
std::vector<OpenApp> unmeasuredApps(const ProcessTable& processes, const std::vector<OpenApp>& openApps,
                                    const std::string& ownBundle);

} // namespace norvale::AppGrouping
