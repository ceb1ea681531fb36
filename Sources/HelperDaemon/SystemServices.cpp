#include "SystemServices.h"

#include "HelperPaths.h"

#include <Files/Attributes.h>
#include <Files/Path.h>
#include <HelperProtocol/Log.h>
#include <LaunchdKit/LaunchdPlist.h>
#include <LaunchdKit/LaunchdStopper.h>
#include <Services/Bundle.h>
#include <Services/UserRights.h>

#include <fmt/format.h>

namespace norvale {
namespace {

constexpr std::string_view systemFolder = "/Library/LaunchDaemons";
constexpr std::string_view folderInApp = "/Contents/Library/LaunchDaemons";

std::expected<LaunchdOwnership, SystemServices::Refusal> ownershipOf(const std::string& path) {
    auto folder = mac::parent(path);
    if (folder == systemFolder) return LaunchdOwnership::plistFile(path);
    if (!folder.ends_with(folderInApp)) return std::unexpected(SystemServices::Refusal{"not in a launchd folder"});
    auto bundle = folder.substr(0, folder.size() - folderInApp.size());
    auto identifier = ApplicationRoots::isRemovableApp(bundle, HelperPaths::applicationRoots())
                          ? LaunchdPlist::bundleIdentifier(bundle)
                          : std::nullopt;
    if (!identifier) return std::unexpected(SystemServices::Refusal{"not inside an app in /Applications"});
    return LaunchdOwnership::parentBundle(*identifier);
}

template <class Action>
std::vector<LaunchdActionResult> forEach(const std::vector<std::string>& files, std::uint32_t uid,
                                         std::string_view name, Action action) {
    using Refused = std::unexpected<SystemServices::Refusal>;
    const bool isAdministrator = mac::isAdministrator(uid);
    std::vector<LaunchdActionResult> results;
    for (const std::string& file : files) {
        auto target = isAdministrator ? SystemServices::target(file) : Refused({"requires an administrator"});
        results.push_back(target ? action(file, *target) : LaunchdActionResult::refused(target.error().reason));
        Log::helper.info(fmt::format("Service {}: {} {}", name, file, results.back().summary()));
    }
    return results;
}

} // namespace

std::expected<SystemServices::Target, SystemServices::Refusal> SystemServices::target(const std::string& file) {
    auto refuse = [](const char* reason) { return std::unexpected(Refusal{reason}); };
    auto path = standardizedPath(file);
    auto status = mac::fileStatus(path);
    if (mac::extension(file) != "plist" || !status || !status->isFile()) return refuse("not a launchd file");
    if (mac::realPath(mac::parent(path)) != mac::parent(path)) return refuse("folder is a link");
    auto ownership = ownershipOf(path);
    if (!ownership) return std::unexpected(ownership.error());
    auto label = LaunchdPlist::label(path);
    if (!label) return refuse("no label");
    bool isOwnJob = label == mac::Bundle::main().identifier(); // ending it would end the jobs of others
    if (!LaunchdLabel::isValid(*label) || isOwnJob) return refuse("protected label");
    return Target{*label, *ownership};
}

std::vector<LaunchdActionResult> SystemServices::stop(const std::vector<std::string>& files, std::uint32_t uid,
                                                      LaunchdControlling& launchd) {
    return forEach(files, uid, "stop", [&](const std::string&, const Target& target) {
        return LaunchdStopper::stop(target.label, LaunchdDomain::system(), target.ownership, launchd);
    });
}

std::vector<LaunchdActionResult> SystemServices::start(const std::vector<std::string>& files, std::uint32_t uid,
                                                       LaunchdControlling& launchd) {
    return forEach(files, uid, "start", [&](const std::string& file, const Target& target) {
        if (target.ownership.kind == LaunchdOwnership::Kind::parentBundle)
            return LaunchdActionResult::refused("set up by its app");
        return LaunchdStopper::start(target.label, standardizedPath(file), LaunchdDomain::system(), launchd);
    });
}

} // namespace norvale
