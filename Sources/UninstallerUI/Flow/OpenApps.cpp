/*
 * Finds the running apps that an uninstall affects and gives them names to show. The flow passes
 * the result of one function to the other when it asks its question.
 */
#include "OpenApps.h"

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>
#include <Text/Characters.h>
#include <Text/Compare.h>
#include <Text/Localized.h>

#include <algorithm>
#include <unistd.h>
#include <unordered_set>

namespace norvale::OpenApps {

std::vector<mac::RunningApplication> of(const std::vector<UninstallJob>& jobs) {
    std::unordered_set<std::string> identifiers;
    for (const UninstallJob& job : jobs)
        for (const std::string& identifier : job.bundleRequest.ownerBundleIDs)
            identifiers.insert(mac::lowercased(identifier));

    auto apps = mac::runningApplications();
    // An app is kept if it lies in a job's bundle or shares an identifier with one. A helper in
    // /Applications/A.app/Contents matches by path, a second copy elsewhere by identifier,
    // whatever its case. Without an identifier the path alone decides.
    std::erase_if(apps, [&](const mac::RunningApplication& app) {
        const bool liesInside = std::ranges::any_of(
            jobs, [&](const UninstallJob& job) { return isSameOrInside(app.bundlePath, job.app.path()); });
        const bool isCopy = app.bundleIdentifier && identifiers.contains(mac::lowercased(*app.bundleIdentifier));
        return app.pid == getpid() || (!liesInside && !isCopy);
    });
    return apps;
}

std::string name(const mac::RunningApplication& app) {
    if (app.localizedName) return mac::trimmed(*app.localizedName, mac::Blanks::controlCharacters);
    // For an app without a localized name, /Applications/Foo.app gives "Foo".
    const std::string fileName = mac::withoutExtension(mac::lastComponent(app.bundlePath));
    return fileName.empty() ? mac::localized("An app") : fileName;
}

std::vector<std::string> names(const std::vector<mac::RunningApplication>& apps) {
    std::vector<std::string> names;
    std::ranges::transform(apps, std::back_inserter(names), name);
    return names;
}

} // namespace norvale::OpenApps
