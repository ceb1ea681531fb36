/*
 * Keeps the list of removals in step with its store and puts files back on a worker. Each change
 * goes through the store, and the list that it returns replaces the one shown. A put back goes
 * from putBack() into the coroutine restore(), which updates the list, then the notice, then tells
 * the listener.
 */
#include "TrashHistoryModel.h"

#include <Files/Path.h>
#include <Services/Bundle.h>
#include <Services/Users.h>

#include <algorithm>

#include "TrashTexts.h"

namespace norvale {

namespace {

constexpr std::size_t limit = 30;

std::string historyPath(const std::string& fileName) {
    auto folder = "Application Support/" + mac::Bundle::main().identifier().value_or("Norvale");
    return mac::joined(mac::libraryFolder(), mac::joined(folder, fileName));
}

} // namespace

// records_ is declared after store_, so the store is ready when load() runs.
TrashHistoryModel::TrashHistoryModel(const std::string& fileName, LogChannel log, TrashNoun kind,
                                     MakeRestorer makeRestorer) :
    noun(kind),
    store_(historyPath(fileName), limit, log, fileName),
    makeRestorer_(std::move(makeRestorer)),
    records_(store_.load()) {}

const TrashRecord* TrashHistoryModel::record(const mac::Uuid& id) const {
    // The pointer leads into records_, so it must not be kept across a change of the list.
    auto found = std::ranges::find(*records_, id, &TrashRecord::id);
    return found == records_->end() ? nullptr : &*found;
}

void TrashHistoryModel::add(const TrashRecord& record) { records_ = store_.add(record); }

void TrashHistoryModel::remove(const TrashRecord& record) { records_ = store_.remove(record.id); }

void TrashHistoryModel::putBack(const TrashRecord& record) {
    if (isRestoring_) return;
    // Set before the task starts, so a second call returns early until restore() clears it.
    isRestoring_ = true;
    notice_ = std::nullopt;
    mac::start(restore(makeRestorer_(), record));
}

// Both parameters are taken by value: the coroutine outlives the call, and the caller's record may
// be gone by then.
mac::Task<void> TrashHistoryModel::restore(TrashRestorer restorer, TrashRecord record) {
    auto report = co_await mac::onWorker([&] { return restorer.putBack(record.files); });
    isRestoring_ = false;
    // Files that did not come back stay in the entry; with none left the entry leaves the history.
    auto remaining = record.removing(report.restored);
    records_ = remaining ? store_.update(*remaining) : store_.remove(record.id);
    notice_ = TrashTexts::putBackOutcome(noun, report, record.files.size());
    if (!report.restored.empty()) onRestored(report.restored);
}

} // namespace norvale
