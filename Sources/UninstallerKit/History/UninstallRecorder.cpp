/*
 * Keeps a removal file beside the history up to date while an uninstall runs, so that a later
 * start can finish the entry after a kill. The constructor writes the plan, and each note about
 * services or login items changes the plan and writes it again as a whole. finish hands the file
 * over to the history; without it, the destructor removes the file. finishKilled takes the other
 * road: it reads the plan back, restarts services and cuts the entry down to what has gone.
 */
#include "UninstallRecorder.h"

#include <fmt/format.h>

namespace norvale {
namespace {

/// As if each of them had just been stopped.
std::vector<ServiceStopOutcome> stopped(const UninstallRecord& record) {
    std::vector<ServiceStopOutcome> outcomes;
    for (const LaunchdService& service : record.services.value_or(std::vector<LaunchdService>()))
        outcomes.push_back({service, LaunchdActionResult::done()});
    return outcomes;
}

} // namespace

UninstallRecorder::UninstallRecorder(UninstallHistoryStore history, UninstallRecord planned) :
    history_(std::move(history)), file_(RemovalFile::beside(history_.fileURL())), planned_(std::move(planned)) {
    file_->begin(planned_.toJson());
}

UninstallRecorder::~UninstallRecorder() {
    if (!isFinished_) file_->remove();
}

mac::Task<std::vector<ServiceStopOutcome>> UninstallRecorder::stop(std::vector<LaunchdService> services,
                                                                   const UninstallServiceStopper& stopper) {
    noteServices(services); // a kill may come after any of them
    auto outcomes = co_await stopper.stop(std::move(services));
    std::vector<LaunchdService> stopped;
    for (const auto& [service, result, restart] : outcomes)
        if (result.kind == LaunchdActionResult::Kind::done) stopped.push_back(service);
    // Replaces the full list from before the stop with the services that did stop, so a later
    // restart leaves the others alone.
    noteServices(std::move(stopped));
    co_return outcomes;
}

void UninstallRecorder::noteServices(std::vector<LaunchdService> services) {
    planned_.services = std::move(services);
    file_->begin(planned_.toJson());
}

void UninstallRecorder::noteOpenAtLogin(const std::vector<std::string>& paths) {
    if (!planned_.openAtLogin) planned_.openAtLogin.emplace();
    // Adds to the list, unlike noteServices, so repeated calls collect their paths.
    planned_.openAtLogin->insert(planned_.openAtLogin->end(), paths.begin(), paths.end());
    file_->begin(planned_.toJson());
}

std::vector<LeavingItem> UninstallRecorder::noteLeaving(const std::vector<DeletionRequest>& requests) {
    std::vector<LeavingItem> items;
    // Requests for which the file gives no item are left out, so the answer can be shorter than
    // the input.
    for (const DeletionRequest& request : requests)
        if (auto item = file_->noteLeaving(request.url, request.expectedBytes)) items.push_back(std::move(*item));
    return items;
}

std::vector<UninstallRecord> UninstallRecorder::finish(UninstallRecord record) {
    // Set before the file is handed over, so the destructor no longer removes it.
    isFinished_ = true;
    record.id = planned_.id; // a kill from now on must not lead to a second entry
    return file_->finish(record, history_);
}

mac::Task<> UninstallRecorder::finishKilled(std::vector<RemovalFile::Pointer> files, UninstallHistoryStore history,
                                            UninstallServiceStopper stopper) {
    for (const auto& file : files) {
        // An unreadable plan becomes an empty record: no service is restarted, and limitedTo finds
        // no entries.
        const auto planned =
            co_await mac::onWorker([&] { return file->record<UninstallRecord>().value_or(UninstallRecord()); });
        // Runs before the entry is made, because its outcomes decide which services are recorded
        // as still stopped.
        const auto services = co_await stopper.restartStopped(stopped(planned));
        co_await mac::onWorker([&] {
            const auto items = file->items();
            // Without items, the file is left where it is and the history isn't touched.
            if (!items) return;
            auto record = planned.limitedTo(*items);
            if (!record) return file->remove();
            record->services = UninstallRecord::recordedServices(services, record->entries);
            file->finish(*record, history);
            Log::uninstaller.info(fmt::format("Uninstall history: added {} items of an uninstall that was cut off",
                                              record->entries.size()));
        });
    }
}

} // namespace norvale
