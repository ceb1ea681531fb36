/*
 * Carries out the privileged steps of an uninstallation by sending them to the helper: trashing,
 * putting back, and stopping or starting services. Each step goes through HelperWork, so the
 * update gate is passed before the helper gets the request. Failures come back as ordinary
 * results, with one entry per item or file for putting back and services. Those two match answers
 * to input by position, so a reply of the wrong length is treated as unreadable.
 */
#include "HelperUninstallOperations.h"

#include "HelperWork.h"

#include <HelperProtocol/HelperPayloads.h>
#include <HelperProtocol/Log.h>

#include <fmt/format.h>

namespace norvale {
namespace {

constexpr const char* unreadableReply = "reply could not be decoded";

// Shared by stopServices and startServices, which differ in the selector and the word for the log.
// The action is a view that is kept while the coroutine waits, so it must point to text that lives
// that long; the callers pass literals.
mac::Task<std::vector<LaunchdActionResult>> switchServices(HelperAddress helper, std::vector<std::string> files,
                                                           std::string_view action, HelperXPC::Selector selector) {
    // Nothing to switch: the helper isn't contacted, so no update check or start of it is caused
    // either.
    if (files.empty()) co_return {};
    Log::helper.info(fmt::format("Service {} request: files={}", action, files.size()));
    HelperServicesRequest request{files};
    auto reply =
        co_await HelperWork::ask<HelperServicesReply>(std::move(helper), selector, std::move(request), unreadableReply);
    // With three files and two results, nobody could tell which file lacks its result. The two are
    // dropped and three failures are returned.
    if (reply && reply->results.size() == files.size()) co_return std::move(reply->results);
    std::string text = reply ? unreadableReply : reply.error().text;
    Log::helper.error(fmt::format("Service {} failed: {}", action, text));
    co_return std::vector(files.size(), LaunchdActionResult::failed(text));
}

} // namespace

// The ping passes the update gate first, so an outdated helper is dealt with here, before the real
// work. The reason for a failure goes to the log; the caller learns just that there was one.
mac::Task<bool> HelperUninstallOperations::start() {
    auto answer = co_await HelperWork::ping(helper_);
    if (!answer) Log::helper.error("Helper start failed: " + answer.error().text);
    co_return answer.has_value();
}

mac::Task<DeletionReport> HelperUninstallOperations::trashItems(std::vector<DeletionRequest> requests, bool dryRun,
                                                                std::vector<RunningAppInfo> runningApps) {
    Log::helper.info(fmt::format("Uninstall trash request: items={} dryRun={}", requests.size(), dryRun));
    HelperTrashRequest request{requests, dryRun, std::move(runningApps)};
    auto report = co_await HelperWork::ask<DeletionReport>(helper_, HelperXPC::trashItems, std::move(request),
                                                           "report could not be decoded");
    if (!report) {
        Log::helper.error("Uninstall trash failed: " + report.error().text);
        // The caller's dryRun is passed on, so that a failed trial run isn't reported as a real
        // one.
        co_return HelperWork::failed(requests, report.error().text, dryRun);
    }
    Log::helper.info(fmt::format("Uninstall trash reply: handled={} skipped={} failed={}", report->handledCount(),
                                 report->skippedCount(), report->failedCount()));
    co_return std::move(*report);
}

mac::Task<std::vector<std::optional<std::string>>> HelperUninstallOperations::putBack(std::vector<PutBackItem> items) {
    Log::helper.info(fmt::format("Put back request: items={}", items.size()));
    HelperPutBackRequest request{items};
    auto reply = co_await HelperWork::ask<HelperPutBackReply>(helper_, HelperXPC::putBackItems, std::move(request),
                                                              unreadableReply);
    if (reply && reply->errors.size() == items.size()) co_return std::move(reply->errors);
    std::string text = reply ? unreadableReply : reply.error().text;
    Log::helper.error("Put back failed: " + text);
    // The same text is set for each item, so none of them is taken for one that went back.
    co_return std::vector(items.size(), std::optional(text));
}

mac::Task<std::vector<LaunchdActionResult>> HelperUninstallOperations::stopServices(std::vector<std::string> files) {
    // The address is passed by value, so the task keeps its own copy and doesn't read this
    // object's field later.
    return switchServices(helper_, std::move(files), "stop", HelperXPC::stopServices);
}

mac::Task<std::vector<LaunchdActionResult>> HelperUninstallOperations::startServices(std::vector<std::string> files) {
    return switchServices(helper_, std::move(files), "start", HelperXPC::startServices);
}

} // namespace norvale
