/*
 * Hands cleaning, Trash emptying and maintenance to the privileged helper as coroutines. Each of
 * the three first asks addressFor for the helper's address and, without one, answers with a
 * failure report and sends nothing. Otherwise it logs, packs a request and awaits HelperWork::ask,
 * which waits for the update gate and does the encoding. A failed call is turned into a report
 * too, so callers handle one result type.
 */
#include "HelperController.h"
#include "HelperWork.h"

#include <HelperProtocol/HelperPayloads.h>
#include <HelperProtocol/Log.h>

#include <fmt/format.h>

/// The work that the controller hands to the helper.
namespace norvale {
namespace {

constexpr const char* notAvailable = "helper not available";
constexpr const char* unreadableReport = "report could not be decoded";

// Passed to ask as the cancel action of a system clean; Trash emptying passes none. The message
// goes out without contents over the connection it is given, and a failure to send is logged, not
// reported to the caller.
void sendCancelSystemClean(mac::MessageConnection& connection) {
    Log::helper.info("System clean: cancel sent to helper");
    connection.send(std::string(HelperXPC::cancelSystemClean), {}, [](const mac::MessageError& error) {
        Log::helper.error("Helper cancel message failed: " + HelperCalls::errorText(error));
    });
}

/// The helper's own report, or one in which every request failed.
DeletionReport deletionReport(std::string_view label, HelperCallOutcome<DeletionReport> report,
                              const std::vector<DeletionRequest>& requests) {
    if (!report) {
        Log::helper.error(fmt::format("{} failed: {}", label, report.error().text));
        return HelperWork::failed(requests, report.error().text, false);
    }
    // The freed amount can be unknown; the log then shows a question mark, which keeps it distinct
    // from zero bytes.
    auto freed = report->freedBytes();
    Log::helper.info(fmt::format("{} reply: handled={} bytes={} skipped={} failed={} freed={}", label,
                                 report->handledCount(), report->handledBytes(), report->skippedCount(),
                                 report->failedCount(), freed ? std::to_string(*freed) : "?"));
    return std::move(*report);
}

} // namespace

mac::Task<DeletionReport> HelperController::cleanSystemItems(std::vector<DeletionRequest> requests,
                                                             std::vector<RunningAppInfo> runningApps) {
    auto helper = addressFor("clean");
    if (!helper) co_return HelperWork::failed(requests, notAvailable, false);
    Log::helper.info(fmt::format("System clean request: items={}", requests.size()));
    // The list is copied, not moved, because deletionReport needs it after the call: if three
    // requests were sent and the call failed, it builds the failures from those three.
    SystemCleanRequest request{requests, false, std::move(runningApps)};
    auto report = co_await HelperWork::ask<DeletionReport>(*helper, HelperXPC::cleanSystemItems, std::move(request),
                                                           unreadableReport, sendCancelSystemClean);
    co_return deletionReport("System clean", std::move(report), requests);
}

mac::Task<DeletionReport> HelperController::emptyTrashItems(std::vector<DeletionRequest> requests) {
    auto helper = addressFor("trash empty");
    if (!helper) co_return HelperWork::failed(requests, notAvailable, false);
    Log::helper.info(fmt::format("Trash empty request: items={}", requests.size()));
    HelperTrashEmptyRequest request{requests, false};
    auto report = co_await HelperWork::ask<DeletionReport>(*helper, HelperXPC::emptyTrashItems, std::move(request),
                                                           unreadableReport);
    co_return deletionReport("Trash empty", std::move(report), requests);
}

mac::Task<MaintenanceReport> HelperController::runMaintenance(MaintenanceRequest request) {
    auto helper = addressFor("maintenance");
    if (!helper) co_return MaintenanceReport::helperFailure(notAvailable);
    // Taken before the request is moved into ask, since the log lines after the reply still need
    // it.
    auto description = request.logDescription();
    Log::helper.info("Maintenance request: " + description);
    auto reply = co_await HelperWork::ask<MaintenanceReport>(*helper, HelperXPC::runMaintenance, std::move(request),
                                                             "reply could not be decoded");
    auto report = reply ? std::move(*reply) : MaintenanceReport::helperFailure(reply.error().text);
    // A reply that arrived can itself report failure, so the log level follows the report and not
    // the call.
    if (report.succeeded())
        Log::helper.info(fmt::format("Maintenance reply: {} ({})", description, report.summary()));
    else
        Log::helper.error(fmt::format("Maintenance failed: {} ({})", description, report.summary()));
    co_return report;
}

} // namespace norvale
