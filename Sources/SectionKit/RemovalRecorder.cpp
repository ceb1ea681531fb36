#include "RemovalRecorder.h"

#include <Tasks/MainQueue.h>

namespace norvale {

void RemovalRecorder::note(const DeletionOutcome& outcome) {
    if (!outcome.trashedTo) return;
    std::lock_guard lock(mutex_);
    record_.files.push_back({outcome.request.url, *outcome.trashedTo, outcome.request.expectedBytes});
    if (!isSaving_) saveSoon();
}

void RemovalRecorder::saveSoon() {
    isSaving_ = true;
    const auto post = [self = shared_from_this()] { self->queue_.post([self] { self->save(); }); };
    const auto delay = nextSave_ - Clock::now();
    delay > Clock::duration::zero() ? mac::MainQueue::postAfter(delay, post) : post();
}

void RemovalRecorder::save() {
    const auto start = Clock::now();
    std::unique_lock lock(mutex_);
    if (isFinished_) return;
    const TrashRecord record = record_;
    lock.unlock();
    store_.add(record);

    lock.lock();
    const auto end = Clock::now();
    nextSave_ = end + 9 * (end - start);
    isSaving_ = false;
    if (record_.files.size() > record.files.size()) saveSoon();
}

std::optional<RemovalRecorder::Written> RemovalRecorder::finish(std::optional<TrashRecord> told) {
    std::unique_lock lock(mutex_);
    isFinished_ = true;
    lock.unlock();
    queue_.wait();
    if (told) record_.files = std::move(told->files);
    if (record_.files.empty()) return std::nullopt;
    return Written{record_, store_.add(record_)};
}

} // namespace norvale
