/*
 * Keeps the list of a section's removals in step with its history file. Most reading and writing
 * of the file happens on workers, whose lists come back through `show`; each new list, from there
 * or from `add` and `finish`, goes through setRecords, which replaces the old one whole. A list is
 * never edited in place, so workers may go on reading an old one, and its address tells whether it
 * is still current. While the list is shown, each replacement also starts new looks at what can be
 * put back.
 */
#include "TrashHistoryModel.h"

#include "HistoryFile.h"

#include <Services/ProgramMemory.h>
#include <Services/VolumeChanges.h>

#include <algorithm>

#include "TrashTexts.h"

namespace norvale {

namespace {

constexpr std::size_t limit = 30;

// Compares the whole set: a removal that also took files from another volume doesn't count, as
// that volume might keep the first step of catchUp waiting.
bool isOnStartupDisk(const TrashRecord& record) { return record.disks() == std::set<std::string>{"/"}; }

/// Takes out what lies in its old place again. Answers whether anything did.
bool forgetReturned(const RecordStore<TrashRecord>& store, const std::function<bool(const TrashRecord&)>& isMeant) {
    bool isAny = false;
    for (const TrashRecord& record : store.load()) {
        // An entry that isn't meant stands for itself, so the comparison below skips it without
        // asking its disk.
        const auto rest = isMeant(record) ? record.removingReturned() : record;
        if (rest == record) continue;
        store.replace(record, rest); // only if nothing was put back while the disk took its time
        isAny = true;
    }
    return isAny;
}

} // namespace

// The list starts empty, not null, because `records` dereferences it. It is declared before
// catchingUp_, so it exists when that task starts.
TrashHistoryModel::TrashHistoryModel(const std::string& fileName, LogChannel log, TrashNoun kind,
                                     MakeRestorer makeRestorer) :
    noun(kind),
    store_(historyFile(fileName), limit, log, fileName),
    makeRestorer_(std::move(makeRestorer)),
    records_(std::make_shared<const Records>()),
    catchingUp_(mac::start(catchUp())) {}

// The tasks cancelled here ask isCancelled after a wait before they touch a member again.
TrashHistoryModel::~TrashHistoryModel() {
    catchingUp_.cancel();
    reading_.cancel();
    stopLooking();
}

// The pointer leads into the current list, so don't keep it across a wait: the next setRecords may
// free that list.
const TrashRecord* TrashHistoryModel::record(const mac::Uuid& id) const {
    auto found = std::ranges::find(records(), id, &TrashRecord::id);
    return found == records().end() ? nullptr : &*found;
}

// The list and its file

void TrashHistoryModel::setRecords(Records records) {
    records_ = std::make_shared<const Records>(std::move(records));
    if (volumeObserver_) look();
}

// Counts instead of setting a flag, since changes can overlap: with a put back under way, removing
// an entry makes it 2, and mustFinish holds until both have ended.
mac::Task<> TrashHistoryModel::change(std::function<Records()> work) {
    changesUnderWay_ = changesUnderWay_ + 1;
    co_await show(std::move(work));
    changesUnderWay_ = changesUnderWay_ - 1;
}

// If `add` replaces list A by B while a worker reads, the result may lack the new entry. So the
// file is read again until no replacement happens during a reading. What `read` wrote is in the
// file by then, and only its answer is dropped. `before` shares ownership of the list, so a new
// one can't get the same address and pass for it.
mac::Task<> TrashHistoryModel::show(std::function<Records()> read) {
    auto before = records_.get();
    auto records = co_await mac::onWorker(std::move(read));
    while (!mac::isCancelled() && records_.get() != before) { // a removal has ended meanwhile
        before = records_.get();
        records = co_await mac::onWorker([store = store_] { return store.load(); });
    }
    if (!mac::isCancelled()) setRecords(std::move(records));
}

/// What the program couldn't write down any more when it was killed, while it moved files there or back.
mac::Task<> TrashHistoryModel::catchUp() {
    if (mac::isCancelled()) co_return;
    const auto load = [store = store_] { return store.load(); };
    co_await show(load);
    if (mac::isCancelled()) co_return;
    // The startup disk first: others may sleep, or never answer.
    const std::function<bool()> steps[] = {
        [store = store_] { return forgetReturned(store, isOnStartupDisk); },
        [store = store_] { return RemovalRecorder::finishKilled(store); },
        [store = store_] { return forgetReturned(store, [](auto&) { return true; }); },
    };
    // The list is shown after each step that changed something, so the results for the startup
    // disk don't wait for a slow volume.
    for (const auto& step : steps) {
        const bool hasChanged = co_await mac::onWorker(step);
        if (mac::isCancelled()) co_return;
        if (hasChanged) co_await show(load);
    }
    // Each reading of a long history has taken as much memory again.
    co_await mac::onWorker(mac::ProgramMemory::giveBack);
}

void TrashHistoryModel::add(const TrashRecord& record) { setRecords(store_.add(record)); }

// The id is copied because `record` may belong to a list that is gone when the worker runs.
void TrashHistoryModel::remove(const TrashRecord& record) {
    mac::start(change([this, id = record.id] { return store_.remove(id); }));
}

// What is still in the Trash

std::optional<TrashRecord::Availability> TrashHistoryModel::availability(const TrashRecord& record) const {
    const auto found = availability_->find(record.id);
    if (found == availability_->end()) return std::nullopt;
    return found->second;
}

// The observer is set before the reading starts: setRecords takes it as the sign that the list is
// shown, and looks only then.
void TrashHistoryModel::setShown(bool isShown) {
    volumeObserver_ = isShown ? mac::observeVolumes([this] { look(); }) : nullptr;
    if (!isShown) return;
    reading_.cancel();
    reading_ = mac::start(readAgain());
}

mac::Task<> TrashHistoryModel::readAgain() {
    if (mac::isCancelled()) co_return;
    co_await show([store = store_, known = records_.get()] {
        auto records = store.load();
        return records.empty() ? *known : std::move(records); // it may be unreadable just now
    });
    co_await mac::onWorker(mac::ProgramMemory::giveBack); // as in catchUp
}

// Each task gets a pointer to its entry that shares ownership of the whole list, so the entry
// outlives a replacement of the list without being copied.
void TrashHistoryModel::look() {
    stopLooking();
    // Each entry by itself: the disk of another one may sleep, or never answer.
    for (const TrashRecord& record : records())
        looking_.push_back(mac::start(findAvailability({records_.get(), &record})));
}

void TrashHistoryModel::stopLooking() {
    for (const auto& task : std::exchange(looking_, {}))
        task.cancel();
}

mac::Task<> TrashHistoryModel::findAvailability(std::shared_ptr<const TrashRecord> record) {
    if (mac::isCancelled()) co_return;
    const auto found = co_await mac::onWorker([&] { return record->availability(); });
    // Before the first look the known value is empty and differs from any answer. Later, an equal
    // answer ends here, and observers aren't told of a change that is none.
    if (mac::isCancelled() || availability(*record) == found) co_return;
    availability_.edit([&](auto& known) { known.insert_or_assign(record->id, found); });
}

// Removing

std::shared_ptr<RemovalRecorder> TrashHistoryModel::begin(SafeDeleter& deleter) {
    auto recorder = std::make_shared<RemovalRecorder>(store_);
    recorder->watch(deleter);
    removal_ = mac::RunningTask::current()->shared_from_this();
    return recorder;
}

mac::Task<std::optional<TrashRecord>> TrashHistoryModel::finish(std::shared_ptr<RemovalRecorder> recorder) {
    auto written = co_await mac::onWorker([&] { return recorder->finish(); });
    // Cleared even when nothing was recorded; otherwise mustFinish would stay true.
    removal_ = nullptr;
    if (!written) co_return std::nullopt;
    // Noted before the new list is set, so isUnwritten is right as soon as the entry appears.
    if (!written->isWrittenDown) unwritten_.insert(written->record.id);
    setRecords(std::move(written->history));
    co_return std::move(written->record);
}

// Putting back

void TrashHistoryModel::putBack(const TrashRecord& record) {
    if (isRestoring_) return;
    // Set before the task starts, so a second call is turned away at once.
    isRestoring_ = true;
    notice_ = std::nullopt;
    mac::start(restore(makeRestorer_(record), record));
}

// Takes the record by value, as the list may be replaced during the move. If 3 of 5 files come
// back, the entry is updated to the other 2; if all 5 do, nothing remains and it leaves the
// history. The notice still counts from the 5, since `record` itself doesn't change.
mac::Task<> TrashHistoryModel::restore(TrashRestorer restorer, TrashRecord record) {
    TrashRestoreReport report;
    co_await change([&] {
        report = restorer.putBack(record.files);
        const auto remaining = record.removing(report.restored);
        return remaining ? store_.update(*remaining) : store_.remove(record.id);
    });
    isRestoring_ = false;
    notice_ = TrashTexts::putBackOutcome(noun, report, record.files.size());
    if (!report.restored.empty()) onRestored(report.restored);
}

} // namespace norvale
