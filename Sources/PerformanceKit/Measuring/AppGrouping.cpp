/*
 * Gathers measured processes into apps and adds up what they use. appLoads finds a key for each
 * process with appKey, the path of a bundle or else of the program, and makes one AppLoad of each
 * group with the same key. unmeasuredApps covers the rest: open apps whose process isn't in the
 * table.
 */
#include "AppGrouping.h"

#include "SystemPaths.h"

#include <CoreKit/AppBundlePath.h>
#include <Text/Compare.h>

#include <algorithm>
#include <iterator>
#include <map>
#include <unordered_set>

namespace norvale::AppGrouping {
namespace {

// Keeps the system library's apps and this app from being offered for quitting or listed as
// unmeasured.
bool isForTheUser(const OpenApp& app, const std::string& ownBundle) {
    return !isInSystemLibrary(app.bundlePath) && app.bundlePath != ownBundle;
}

AppLoad appLoad(const std::string& key, const std::vector<const ProcessLoad*>& processes,
                const std::vector<OpenApp>& openApps, const std::string& ownBundle) {
    // A group comes into being with its first process, so processes is never empty and front is
    // valid.
    AppLoad app{.id = key, .name = appDisplayName(key), .heaviestProcess = *processes.front()};
    for (const ProcessLoad* process : processes) {
        app.load.add(*process);
        // The longest time, not the sum: the processes run side by side.
        app.awakeSeconds = std::max(app.awakeSeconds, process->awakeSeconds);
        if (process->memoryBytes > app.heaviestProcess.memoryBytes) app.heaviestProcess = *process;
    }
    const auto open = std::ranges::find_if(
        openApps, [&](const OpenApp& each) { return each.bundlePath == key && isForTheUser(each, ownBundle); });
    if (open != openApps.end()) app.quittable = *open;
    // Must follow the search above: an app at a system path that the user can quit doesn't count
    // as the system's.
    app.isSystem = !app.quittable && isSystemPath(key);
    return app;
}

} // namespace

// Climbs from parent to parent until a path lies in a bundle. A tool started from a shell in a
// terminal app thus counts for the terminal app.
std::string appKey(const ProcessLoad& process, const ProcessTable& processes) {
    std::unordered_set<pid_t> seen{process.pid}; // a number that was given again can make a circle
    const ProcessLoad* current = &process;
    while (true) {
        if (auto bundle = AppBundlePath::bundlePath(current->path)) return *bundle;
        const auto parent = processes.find(current->parent);
        // The climb also ends at a parent that isn't in the table, such as 0. The result is then
        // the path of the process asked about, not of the last ancestor reached.
        if (parent == processes.end() || !seen.insert(parent->first).second) return process.path;
        current = &parent->second;
    }
}

std::vector<AppLoad> appLoads(const ProcessTable& processes, const std::vector<OpenApp>& openApps,
                              const std::string& ownBundle) {
    // The pointers lead into the table, which must stay unchanged until the groups have been added
    // up.
    std::map<std::string, std::vector<const ProcessLoad*>> groups;
    for (const auto& [pid, process] : processes)
        groups[appKey(process, processes)].push_back(&process);

    std::vector<AppLoad> apps;
    for (const auto& [key, members] : groups)
        apps.push_back(appLoad(key, members, openApps, ownBundle));
    std::ranges::stable_sort(apps, std::greater(), [](const AppLoad& app) { return app.load.memoryBytes; });
    return apps; // equal ones by path, as the groups were
}

std::vector<OpenApp> unmeasuredApps(const ProcessTable& processes, const std::vector<OpenApp>& openApps,
                                    const std::string& ownBundle) {
    std::vector<OpenApp> apps;
    std::ranges::copy_if(openApps, std::back_inserter(apps), [&](const OpenApp& app) {
        return !processes.contains(app.pid) && isForTheUser(app, ownBundle);
    });
    mac::sortLikeFinder(apps, &OpenApp::displayName);
    return apps;
}

} // namespace norvale::AppGrouping
