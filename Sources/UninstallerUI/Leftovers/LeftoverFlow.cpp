/*
 * Drives one removal from the question to the result. confirm() copies the chosen groups and
 * starts remove(), which has them checked again, deletes, enters the removal into the history and
 * publishes the result until close() is called. cancel(), confirm() and close() test the stage
 * first, so a call at the wrong time changes nothing.
 */
#include "LeftoverFlow.h"

#include <SectionKit/DeletionServices.h>
#include <UninstallerKit/LeftoverRemover.h>

#include <algorithm>

namespace norvale {

void LeftoverFlow::cancel() {
    if (stage() == LeftoverStage::confirming) stage_ = LeftoverStage::none;
}

void LeftoverFlow::confirm(bool dryRun) {
    if (stage() != LeftoverStage::confirming) return;
    // Set before the task starts, so a second click finds the stage changed and can't start
    // another removal.
    stage_ = LeftoverStage::running;
    mac::start(remove(choices_.groups(), dryRun));
}

mac::Task<> LeftoverFlow::remove(std::vector<LeftoverGroup> groups, bool dryRun) {
    const UninstallContext context = environment_.context();
    if (!co_await checkChoices()) {
        stage_ = LeftoverStage::none;
        co_return;
    }
    // The groups were copied before the wait, and the check may have taken marks away meanwhile.
    // Those without a valid mark are dropped here.
    std::erase_if(groups, [&](const LeftoverGroup& group) { return !choices_.isMarked(group); });
    // A dry run gets no recorder, as it has nothing to put back.
    const auto recorder = dryRun ? nullptr : history_.begin(LeftoverRemover::historyRecord(groups, context));
    const LeftoverRemover remover{.homeDeleter =
                                      DeletionServices::makeDeleter(DeletionScope::Home{environment_.home()}),
                                  .helper = environment_.helperOperations(),
                                  .services = environment_.serviceStopper(),
                                  .recorder = recorder};
    LeftoverRemover::Sizes sizes;
    for (const auto& [path, size] : scan_.findings().itemSizes)
        sizes[path] = size.bytes;

    const auto date = mac::now();
    LeftoverReport report =
        co_await remover.run(std::move(groups), context, std::move(sizes), dryRun, DeletionServices::runningApps());
    const auto recordID = history_.finish(recorder, report.historyRecord(date));
    // The result is stored before the stage changes, because the sheet reads it as soon as the
    // stage is finished.
    result_ = LeftoverResult{std::move(report), recordID};
    stage_ = LeftoverStage::finished;
}

bool LeftoverFlow::close() {
    if (stage() != LeftoverStage::finished) return false;
    stage_ = LeftoverStage::none;
    const LeftoverReport& report = result()->report;
    // A file that was not found counts too: it is still in the scan's list but no longer on the
    // disk. A dry run answers false whatever its outcomes say.
    const bool isAnyGone = std::ranges::any_of(report.outcomes, [](const DeletionOutcome& outcome) {
        return outcome.result.isHandled() || outcome.result == SkipReason::notFound;
    });
    return !report.dryRun && (isAnyGone || !report.finderURLs.empty());
}

} // namespace norvale
