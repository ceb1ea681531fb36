#include "SystemClean.h"

#include "HelperPaths.h"

#include <HelperProtocol/Log.h>
#include <MaintenanceKit/CommandLineTool.h>
#include <SafeDelete/SafeDeleter.h>
#include <SafeDelete/SystemRoots.h>
#include <Tasks/ContinuousClock.h>

#include <fmt/format.h>

namespace norvale {
namespace {

/// The log's files belong to a running service: only its own tool may clear them. Nothing on success.
std::optional<DeletionResult> eraseUnifiedLog(const std::string& argument) {
    auto output = CommandLineTool::run("/usr/bin/log", {"erase", argument});
    if (!output) {
        Log::helper.error(fmt::format("log erase {} could not start: {}", argument, output.error()));
        return DeletionResult::failure(0, output.error());
    }
    Log::helper.info(fmt::format("log erase {}: status={} output={}", argument, output->status, output->text));
    if (output->status == 0) return std::nullopt;
    return DeletionResult::failure(output->status,
                                   output->text.empty() ? fmt::format("log erase {} failed", argument) : output->text);
}

DeletionResult clearUnifiedLog(bool dryRun, const std::function<bool()>& isCancelled) {
    if (isCancelled()) return SkipReason::cancelled;
    if (dryRun) return DeletionResult::wouldDelete;
    if (auto failure = eraseUnifiedLog("--all")) return *failure;
    if (!isCancelled()) eraseUnifiedLog("--uuidtext");
    return DeletionResult::deleted;
}

} // namespace

DeletionReport runSystemClean(const SystemCleanRequest& request, std::function<bool()> isCancelled) {
    SafeDeleter deleter(DeletionScope::System{}, {HelperPaths::logDirectory()}, HelperPaths::journal());
    deleter.isCancelled = isCancelled;
    Log::helper.info(fmt::format("System clean start: items={} dryRun={}", request.requests.size(), request.dryRun));

    auto start = mac::ContinuousClock::now();
    DeletionReport special{.dryRun = request.dryRun, .freeBytesBefore = SafeDeleter::freeBytes("/Library")};
    std::vector<DeletionRequest> ordinary;
    for (const auto& item : request.requests) {
        DeletionResult result;
        if (SystemRoots::isUnifiedLogStore(item.url)) {
            result = clearUnifiedLog(request.dryRun, isCancelled);
        } else if (item.mode == DeletionMode::trash) {
            result = DeletionResult::failure(0, "system items can only be removed permanently");
        } else {
            ordinary.push_back(item);
            continue;
        }
        special.outcomes.push_back({item, result, std::nullopt});
        deleter.writeOutcome(special.outcomes.back(), request.dryRun);
        special.wasCancelled = special.wasCancelled || result == SkipReason::cancelled;
    }
    special.freeBytesAfter = SafeDeleter::freeBytes("/Library");
    special.duration = mac::ContinuousClock::now() - start;

    auto report =
        special.merging(deleter.deleteItems(ordinary, {.dryRun = request.dryRun, .runningApps = request.runningApps}));
    auto freed = report.freedBytes();
    Log::helper.info(fmt::format("System clean done: handled={} bytes={} skipped={} failed={} cancelled={} freed={}",
                                 report.handledCount(), report.handledBytes(), report.skippedCount(),
                                 report.failedCount(), report.wasCancelled, freed ? std::to_string(*freed) : "?"));
    return report;
}

} // namespace norvale
