#include "HelperRequestHandler.h"

#include "RootMaintenance.h"
#include "SystemClean.h"
#include "SystemServices.h"
#include "TrashOperations.h"

#include <HelperProtocol/Log.h>
#include <LaunchdKit/Launchctl.h>
#include <Services/ProgramMemory.h>

#include <fmt/format.h>
#include <map>
#include <unistd.h>

namespace norvale {
namespace {

/// A connection that has this much going on is not listened to until some of it has ended.
constexpr int mostWorkAside = 8;

} // namespace

bool HelperRequestHandler::receive(const std::string& selector, mac::MessageValues values, mac::MessageReply reply) {
    using Method = void (HelperRequestHandler::*)(const Values&, const Reply&);
    static const std::map<std::string_view, Method> methods{
        {HelperXPC::ping, &HelperRequestHandler::ping},
        {HelperXPC::identity, &HelperRequestHandler::identity},
        {HelperXPC::exitForUpdate, &HelperRequestHandler::exitForUpdate},
        {HelperXPC::cleanSystemItems, &HelperRequestHandler::cleanSystemItems},
        {HelperXPC::cancelSystemClean, &HelperRequestHandler::cancelSystemClean},
        {HelperXPC::trashItems, &HelperRequestHandler::trashItems},
        {HelperXPC::putBackItems, &HelperRequestHandler::putBackItems},
        {HelperXPC::runMaintenance, &HelperRequestHandler::runMaintenance},
        {HelperXPC::stopServices, &HelperRequestHandler::stopServices},
        {HelperXPC::startServices, &HelperRequestHandler::startServices},
        {HelperXPC::emptyTrashItems, &HelperRequestHandler::emptyTrashItems},
    };
    auto method = methods.find(selector);
    if (method == methods.end()) return false;
    (this->*method->second)(values, reply);
    values.clear();
    mac::ProgramMemory::giveBack();
    return true;
}

void HelperRequestHandler::ping(const Values&, const Reply& reply) {
    Log::helper.info("Helper: ping");
    reply({std::to_string(getuid()), std::to_string(getpid()), facts_.version});
}

void HelperRequestHandler::identity(const Values&, const Reply& reply) { reply({facts_.codeHash}); }

void HelperRequestHandler::exitForUpdate(const Values&, const Reply& reply) {
    // Whoever could end it at any time would break off the work of others.
    bool isReplaced = facts_.isReplaced();
    if (isReplaced && facts_.activity->closeIfIdle()) {
        Log::helper.info("Helper: exit for update (idle)");
        return facts_.exitForUpdate();
    }
    auto reason = isReplaced ? fmt::format("running jobs={}", facts_.activity->runningCount()) : "not replaced";
    Log::helper.info("Helper: exit for update refused, " + reason);
    reply({std::string(HelperXPC::yes)});
}

void HelperRequestHandler::cancelSystemClean(const Values&, const Reply&) {
    Log::helper.info("System clean: cancel requested");
    stopSystemClean("cancel requested");
}

void HelperRequestHandler::stopSystemClean(std::string_view reason) {
    isCancelRequested_ = true;
    if (runningCleans_ > 0) Log::helper.info(fmt::format("System clean: stopping ({})", reason));
}

void HelperRequestHandler::cleanSystemItems(const Values& values, const Reply& reply) {
    auto job = begin("System clean", reply);
    auto request = job ? job->request<SystemCleanRequest>(values) : std::nullopt;
    if (!request) return;
    if (isCancelRequested_) {
        Log::helper.info(fmt::format("System clean: cancelled before it started, items={}", request->requests.size()));
        return job->answer(DeletionReport::same(request->requests, SkipReason::cancelled, request->dryRun));
    }
    ++runningCleans_;
    runAside(Order::oneByOne, [this, job = *job, request = std::move(*request)] {
        auto report = runSystemClean(request, [this] { return isCancelRequested_.load(); });
        --runningCleans_;
        job.answer(report);
    });
}

void HelperRequestHandler::emptyTrashItems(const Values& values, const Reply& reply) {
    auto job = begin("Trash empty", reply);
    auto request = job ? job->request<HelperTrashEmptyRequest>(values) : std::nullopt;
    if (!request) return;
    runAside(Order::any, [this, job = *job, request = std::move(*request)] {
        job.answer(TrashOperations::empty(request, clientUID_));
    });
}

void HelperRequestHandler::trashItems(const Values& values, const Reply& reply) {
    auto job = begin("Uninstall trash", reply);
    auto request = job ? job->request<HelperTrashRequest>(values) : std::nullopt;
    if (!request) return;
    runAside(Order::any, [this, job = *job, request = std::move(*request)] {
        job.answer(TrashOperations::moveIn(request, clientUID_));
    });
}

void HelperRequestHandler::putBackItems(const Values& values, const Reply& reply) {
    auto job = begin("Put back", reply);
    auto request = job ? job->request<HelperPutBackRequest>(values) : std::nullopt;
    if (request) job->answer(TrashOperations::putBack(*request, clientUID_));
}

void HelperRequestHandler::runMaintenance(const Values& values, const Reply& reply) {
    auto job = begin("Maintenance", reply);
    auto request = job ? job->request<MaintenanceRequest>(values) : std::nullopt;
    if (request) job->answer(RootMaintenance::run(*request));
}

void HelperRequestHandler::stopServices(const Values& values, const Reply& reply) {
    auto job = begin("Service stop", reply);
    auto request = job ? job->request<HelperServicesRequest>(values) : std::nullopt;
    Launchctl launchctl(Log::helper);
    if (request) job->answer(HelperServicesReply{SystemServices::stop(request->files, clientUID_, launchctl)});
}

void HelperRequestHandler::startServices(const Values& values, const Reply& reply) {
    auto job = begin("Service start", reply);
    auto request = job ? job->request<HelperServicesRequest>(values) : std::nullopt;
    Launchctl launchctl(Log::helper);
    if (request) job->answer(HelperServicesReply{SystemServices::start(request->files, clientUID_, launchctl)});
}

void HelperRequestHandler::runAside(Order order, std::function<void()> work) {
    std::unique_lock lock(mutex_);
    workEnded_.wait(lock, [&] { return workAside_ < mostWorkAside; });
    ++workAside_;
    auto counted = [self = shared_from_this(), work = std::move(work)] mutable {
        work();
        work = nullptr; // the request, too, takes much memory
        mac::ProgramMemory::giveBack();
        std::lock_guard end(self->mutex_);
        --self->workAside_;
        self->workEnded_.notify_one();
    };
    if (order == Order::oneByOne)
        oneByOne_.post(std::move(counted));
    else
        mac::runOnWorker(std::move(counted));
}

} // namespace norvale
