#include "LaunchdServiceFinder.h"

#include "Log.h"

#include <Files/Listing.h>
#include <Files/Path.h>
#include <LaunchdKit/LaunchdPlist.h>
#include <SafeDelete/PathRules.h>
#include <Text/Compare.h>

#include <algorithm>
#include <fmt/format.h>
#include <set>

namespace norvale {
namespace {

using Scope = LaunchdService::Scope;
using Services = std::vector<LaunchdService>;
using LabelReader = std::optional<std::string> (*)(const std::string&);

/// Where an app keeps its services, and what they are called by.
constexpr struct {
    std::string_view folder, extension;
    Scope scope;
    LabelReader label;
} foldersInApp[] = {
    {"Contents/Library/LaunchAgents", "plist", Scope::user, LaunchdPlist::label},
    {"Contents/Library/LaunchDaemons", "plist", Scope::system, LaunchdPlist::label},
    {"Contents/Library/LoginItems", "app", Scope::user, LaunchdPlist::bundleIdentifier},
};

/// The domain of the jobs in one of launchd's own folders.
std::optional<Scope> scopeOf(const std::string& folder, const std::string& home) {
    if (isSamePath(folder, standardizedPath(mac::joined(home, "Library/LaunchAgents")))) return Scope::user;
    if (folder == "/Library/LaunchAgents") return Scope::user;
    if (folder == "/Library/LaunchDaemons") return Scope::system;
    return std::nullopt;
}

void append(Services& services, Services more) {
    services.insert(services.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

bool contains(const std::vector<std::string>& identifiers, const std::string& identifier) {
    return std::ranges::any_of(identifiers,
                               [&](const std::string& other) { return mac::equalIgnoringCase(other, identifier); });
}

} // namespace

std::vector<LaunchdService> LaunchdServiceFinder::services(const UninstallPlan& plan, const std::string& home) {
    Services found;
    for (const UninstallJob& job : plan.jobs) {
        const auto& identifier = job.app.bundleIdentifier;
        if (identifier && contains(plan.keptIdentifiers, *identifier))
            Log::uninstaller.info(fmt::format(
                "Services: {} skipped in-app services (another installed copy has the same identifier)", job.app.name));
        else
            append(found, inAppServices(job.app));
        append(found, folderServices(job.itemRequests, home, job.app.path()));
        append(found, folderServices(job.systemItemRequests, home, job.app.path()));
    }
    for (const SharedRemoval& removal : plan.shared)
        append(found, folderServices({removal.request}, home));

    std::set<std::pair<Scope, std::string>> seen;
    std::erase_if(found,
                  [&](const LaunchdService& service) { return !seen.emplace(service.scope, service.label).second; });
    return found;
}

std::vector<LaunchdService> LaunchdServiceFinder::folderServices(const std::vector<DeletionRequest>& requests,
                                                                 const std::string& home,
                                                                 const std::optional<std::string>& appPath) {
    Services found;
    for (const DeletionRequest& request : requests) {
        auto path = standardizedPath(request.url);
        auto scope = mac::extension(path) == "plist" ? scopeOf(mac::parent(path), home) : std::nullopt;
        auto label = scope ? LaunchdPlist::label(path) : std::nullopt;
        if (label) found.push_back({*label, *scope, request.url, LaunchdOwnership::plistFile(path), appPath});
    }
    return found;
}

std::vector<LaunchdService> LaunchdServiceFinder::inAppServices(const InstalledApp& app) {
    Services found;
    if (!app.bundleIdentifier) return found;
    for (const auto& [subfolder, extension, scope, readLabel] : foldersInApp) {
        auto folder = mac::joined(app.url, subfolder);
        auto names = mac::namesInFolder(folder).value_or(std::vector<std::string>());
        std::ranges::sort(names);
        for (const std::string& name : names) {
            auto file = mac::joined(folder, name);
            auto label = mac::extension(name) == extension ? readLabel(file) : std::nullopt;
            if (label)
                found.push_back(
                    {*label, scope, file, LaunchdOwnership::parentBundle(*app.bundleIdentifier), app.path()});
        }
    }
    return found;
}

} // namespace norvale
