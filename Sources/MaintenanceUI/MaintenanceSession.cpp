/*
 * Runs the maintenance tasks one at a time and holds the state that the screen shows. run marks
 * the task as running and starts perform, which awaits the helper or the icon cache, passes the
 * report to finish and then reads the volumes and snapshots again. finish stores the outcome for
 * later launches and sets the notice.
 */
#include "MaintenanceSession.h"

#include "FailureTexts.h"

#include <CoreKit/Log.h>
#include <MaintenanceKit/IconCache.h>
#include <MaintenanceKit/LocalSnapshots.h>

#include <algorithm>
#include <fmt/format.h>

namespace norvale {
namespace {

// A list that can't be read is logged and treated as empty, so the other one still reaches the
// screen.
template <class T>
std::vector<T> orEmpty(std::string_view what, std::expected<std::vector<T>, std::string> list) {
    if (list) return std::move(*list);
    Log::ui.error(fmt::format("{} could not be read: {}", what, list.error()));
    return {};
}

struct SystemState {
    std::vector<SpotlightVolume> spotlightVolumes;
    std::vector<mac::Date> snapshotDates;
};

// Both calls block until a tool has ended, so this belongs on a worker, where reload runs it.
SystemState loadSystemState() {
    return {orEmpty("Spotlight volumes", SpotlightVolume::list()), orEmpty("Local snapshots", LocalSnapshots::list())};
}

} // namespace

MaintenanceSession::MaintenanceSession(MaintenanceHelper& door) : helper(door), records_(MaintenanceRecords::read()) {}

const MaintenanceReport* MaintenanceSession::report(MaintenanceTask task) const {
    // The pointer is good until the task's report is erased, which the next run of that task does.
    auto found = reports_->find(task);
    return found == reports_->end() ? nullptr : &found->second;
}

/// Deleting snapshots is offered while there are any, and stays in sight after it ran.
std::vector<MaintenanceTask> MaintenanceSession::visibleTasks() const {
    std::vector<MaintenanceTask> tasks;
    std::ranges::copy_if(mac::allCases<MaintenanceTask>, std::back_inserter(tasks), [this](MaintenanceTask task) {
        // Needed because run erases the old report: if the dates are empty by then, this alone
        // keeps the row until finish adds the new report.
        bool isRunning = running() && running()->task == task;
        return task != MaintenanceTask::deleteSnapshots || !snapshotDates().empty() || isRunning || report(task);
    });
    return tasks;
}

void MaintenanceSession::run(MaintenanceTask task, std::optional<std::string> volumePath) {
    // A call that comes while a task runs, or while the helper it needs isn't ready, is dropped
    // without a report.
    if (running() || (needsHelper(task) && !helper.isHelperReady())) return;
    // Set before the coroutine starts, so that a second call is already turned away by the test
    // above.
    running_ = Running{task, mac::now()};
    reports_.edit([&](auto& reports) { reports.erase(task); });
    mac::start(perform({task, std::move(volumePath)}));
}

// Takes the request by value because the coroutine goes on after run has returned, and needs its
// own copy.
mac::Task<> MaintenanceSession::perform(MaintenanceRequest request) {
    auto report = needsHelper(request.task) ? co_await helper.runMaintenance(request) : co_await IconCache::clear();
    // Comes before the reload so that the outcome doesn't wait for two more tools.
    finish(request.task, std::move(report));
    co_await reload();
}

void MaintenanceSession::finish(MaintenanceTask task, MaintenanceReport report) {
    running_ = std::nullopt;
    records_.edit([&](MaintenanceRecords& records) { records.set(task, {mac::now(), report.succeeded()}); });
    // Stored at once, so the outcome isn't lost if the app quits soon after.
    records_->write();
    Log::ui.info(fmt::format("Maintenance result: {} succeeded={} ({})", mac::caseName(task), report.succeeded(),
                             report.summary()));
    failureNotice = FailureTexts::notice(task, report);
    // Has to stay last, as it moves the report that the lines above read.
    reports_.edit([&](auto& reports) { reports.insert_or_assign(task, std::move(report)); });
}

mac::Task<> MaintenanceSession::reload() {
    // The old lists stay in place until both new ones are here, so the screen doesn't go empty in
    // between.
    auto state = co_await mac::onWorker(loadSystemState);
    spotlightVolumes_ = std::move(state.spotlightVolumes);
    snapshotDates_ = std::move(state.snapshotDates);
}

} // namespace norvale
