#include "UninstallServiceStopper.h"

#include "Log.h"

#include <Data/CaseNames.h>
#include <Files/Attributes.h>
#include <LaunchdKit/LaunchdStopper.h>

#include <fmt/format.h>

namespace norvale {
namespace {

using Scope = LaunchdService::Scope;
using Ownership = LaunchdOwnership::Kind;
using Result = LaunchdActionResult;

Result notInThisEdition() { return Result::refused("not possible in the App Store edition"); }
Result needsHelper() { return Result::refused("needs Norvale's helper"); }

std::string named(const LaunchdService& service) {
    return fmt::format("{} ({})", service.label, mac::caseName(service.scope));
}

bool isAppThere(const LaunchdService& service) { return !service.appPath || mac::fileExists(*service.appPath); }

/// The helper's results for its share of the services, in their order.
using HelperAction = mac::Task<std::vector<Result>> (UninstallHelperOperations::*)(std::vector<std::string>);

mac::Task<std::vector<Result>> askHelper(std::shared_ptr<UninstallHelperOperations> helper, HelperAction action,
                                         std::vector<std::string> files) {
    if (files.empty()) co_return {};
    if (!helper) co_return std::vector(files.size(), needsHelper());
    auto results = co_await ((*helper).*action)(files);
    results.resize(files.size(), Result::failed("no reply"));
    co_return results;
}

/// What failed is asked for once more: the helper may have died after its last task, and a new one starts then.
mac::Task<std::vector<Result>> startViaHelper(std::shared_ptr<UninstallHelperOperations> helper,
                                              std::vector<std::string> files) {
    auto results = co_await askHelper(helper, &UninstallHelperOperations::startServices, files);
    std::vector<std::size_t> failed;
    std::vector<std::string> again;
    for (std::size_t i = 0; i < results.size(); ++i) {
        if (results[i].kind != Result::Kind::failed) continue;
        failed.push_back(i);
        again.push_back(std::move(files[i]));
    }
    auto answers = co_await askHelper(std::move(helper), &UninstallHelperOperations::startServices, std::move(again));
    for (std::size_t i = 0; i < failed.size(); ++i)
        results[failed[i]] = std::move(answers[i]);
    co_return results;
}

} // namespace

mac::Task<std::vector<ServiceStopOutcome>> UninstallServiceStopper::stop(std::vector<LaunchdService> services) const {
    std::vector<ServiceStopOutcome> outcomes;
    co_await mac::onWorker([&] {
        for (const LaunchdService& service : services) {
            if (service.scope != Scope::user) continue;
            auto result = controlsUserServices ? LaunchdStopper::stop(service.label, LaunchdDomain::user(uid),
                                                                      service.ownership, *control)
                                               : notInThisEdition();
            outcomes.push_back({service, std::move(result)});
        }
    });
    std::erase_if(services, [](const LaunchdService& service) { return service.scope != Scope::system; });
    std::vector<std::string> files;
    for (const LaunchdService& service : services)
        files.push_back(service.source);
    auto results = co_await askHelper(helper, &UninstallHelperOperations::stopServices, std::move(files));
    for (std::size_t i = 0; i < services.size(); ++i)
        outcomes.push_back({std::move(services[i]), std::move(results[i])});

    for (const auto& [service, result, restart] : outcomes)
        Log::uninstaller.info(
            fmt::format("Service stop: {} {} source={}", named(service), result.summary(), service.source));
    co_return outcomes;
}

mac::Task<std::vector<Result>> UninstallServiceStopper::start(std::vector<LaunchdService> services) const {
    std::vector<Result> results(services.size());
    std::vector<std::size_t> forHelper;
    std::vector<std::string> files;
    co_await mac::onWorker([&] {
        for (std::size_t i = 0; i < services.size(); ++i) {
            const LaunchdService& service = services[i];
            if (service.ownership.kind == Ownership::parentBundle) {
                results[i] = Result::refused("set up by its app");
            } else if (service.scope == Scope::system) {
                forHelper.push_back(i);
                files.push_back(service.source);
            } else {
                results[i] = controlsUserServices ? LaunchdStopper::start(service.label, service.source,
                                                                          LaunchdDomain::user(uid), *control)
                                                  : notInThisEdition();
            }
        }
    });
    auto answers = co_await startViaHelper(helper, std::move(files));
    for (std::size_t i = 0; i < forHelper.size(); ++i)
        results[forHelper[i]] = std::move(answers[i]);

    for (std::size_t i = 0; i < services.size(); ++i)
        Log::uninstaller.info(fmt::format("Service start: {} {}", named(services[i]), results[i].summary()));
    co_return results;
}

mac::Task<std::vector<ServiceStopOutcome>>
UninstallServiceStopper::restartStopped(std::vector<ServiceStopOutcome> outcomes) const {
    std::vector<std::size_t> staying;
    std::vector<LaunchdService> services;
    co_await mac::onWorker([&] {
        for (std::size_t i = 0; i < outcomes.size(); ++i) {
            const auto& [service, result, restart] = outcomes[i];
            bool isOwnFile = service.ownership.kind == Ownership::plistFile;
            if (result.kind != Result::Kind::done || !isOwnFile || !mac::fileExists(service.source)) continue;
            if (isAppThere(service)) {
                staying.push_back(i);
                services.push_back(service);
            } else {
                Log::uninstaller.info("Service " + named(service) +
                                      ": file stays but its app went to the Trash; not started");
            }
        }
    });
    auto results = co_await start(std::move(services));
    for (std::size_t i = 0; i < staying.size(); ++i)
        outcomes[staying[i]].restart = std::move(results[i]);

    for (const auto& [service, result, restart] : outcomes)
        if (result.kind == Result::Kind::done && service.ownership.kind == Ownership::parentBundle &&
            isAppThere(service))
            Log::uninstaller.info("Service " + named(service) + ": app stays; macOS starts it again at next login");
    co_return outcomes;
}

} // namespace norvale
