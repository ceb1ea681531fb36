/*
 * Drives an uninstall through its stages, from the question over the run to the result. The work
 * is a coroutine that reports stages back, while cancel and close change the stage directly. A
 * cancelled run may still be finishing when the next one is confirmed, so runs are chained and
 * counted.
 */
#include "UninstallFlow.h"

#include "OpenApps.h"

#include <UninstallerKit/Log.h>

#include <algorithm>

namespace norvale {

void UninstallFlow::ask(UninstallPlan plan) {
    // Both lists of names are taken from the plan before it is moved into the question.
    auto openApps = OpenApps::names(OpenApps::of(plan.jobs));
    auto dockNames = DockTile::labels(environment_.dockTiles(plan));
    question_ = Question{std::move(plan), std::move(openApps), std::move(dockNames)};
    stage_ = UninstallStage::confirming;
}

void UninstallFlow::confirm(bool dryRun) {
    if (stage() != UninstallStage::confirming) return;
    if (!task_.isFinished() && !task_.isCancelled()) return; // a dry run that still looks for services
    if (!dryRun) stage_ = UninstallStage::stopping;
    const auto run = std::make_shared<UninstallRun>(environment_, history_, question().plan, dryRun,
                                                    [this](const UninstallStage& stage) { stage_ = stage; });
    // Held weakly here; the coroutine owns the run, so this empties when the work ends.
    run_ = run;
    runCount_ = runCount_ + 1;
    // The old handle is copied into the coroutine before the new one replaces it, which lets the
    // new run wait for the old.
    task_ = mac::start(work(run, task_));
}

/// Before it begins, services may still be started again: of an uninstall that was killed, or cancelled just now.
mac::Task<> UninstallFlow::work(std::shared_ptr<UninstallRun> run, mac::TaskHandle<> before) {
    co_await history_.caughtUp();
    if (!before.isFinished()) co_await before;
    auto result = co_await isPlanValid() ? co_await run->run(isPlanValid) : std::nullopt;
    if (result) {
        // The result is set before the stage, because close() reads it as soon as the stage is
        // finished.
        result_ = std::move(result);
        stage_ = UninstallStage::finished;
    } else if (!mac::isCancelled()) {
        // Skipped after a cancel: by then a new question may be open, and this would close it.
        stage_ = UninstallStage::none;
    }
    // A cancelled run and its successor count 2, then 1, then 0.
    runCount_ = runCount_ - 1;
}

void UninstallFlow::cancel() {
    if (stage() == UninstallStage::none || stage() == UninstallStage::finished) return;
    task_.cancel();
    // Once removal runs, the stage stays until the work returns its result.
    if (stage() == UninstallStage::running) return Log::uninstaller.info("Uninstall: cancel requested");
    if (const auto run = run_.lock()) run->stopWaiting();
    stage_ = UninstallStage::none;
    Log::uninstaller.info("Uninstall: cancelled before removal");
}

void UninstallFlow::continueWithoutQuitting() {
    if (stage() != UninstallStage::quitting) return;
    Log::uninstaller.info("Uninstall: continuing without waiting for open apps");
    if (const auto run = run_.lock()) run->stopWaiting();
}

bool UninstallFlow::close() {
    if (stage() != UninstallStage::finished) return false;
    stage_ = UninstallStage::none;
    const UninstallReport& report = result()->report;
    const auto outcomes = report.allOutcomes();
    // A dry run answers false, whatever its outcomes say.
    return !report.dryRun && (!report.finderURLs.empty() || std::ranges::any_of(outcomes, [](const auto& outcome) {
        return outcome.result.isHandled();
    }));
}

} // namespace norvale
