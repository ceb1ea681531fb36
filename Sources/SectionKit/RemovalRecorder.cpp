/*
 * Hooks into a deleter to note each file before and after its move, then turns the notes into a
 * history entry. The hooks share ownership of the recorder, so it must be held by a shared_ptr.
 */
#include "RemovalRecorder.h"

namespace norvale {

void RemovalRecorder::watch(SafeDeleter& deleter) {
    // The old move function is captured before it is replaced, and does the real work.
    deleter.trash = [self = shared_from_this(), move = deleter.trash](const mac::OpenedItem& item) {
        if (self->record_.files.empty())
            self->file_->begin(self->record_.toJson()); // not before: it may all be a dry run
        // Noted before the move, so a cut between the two leaves a trace.
        self->file_->noteLeaving(item.path);
        return move(item);
    };
    deleter.onOutcome = [self = shared_from_this()](const DeletionOutcome& outcome) {
        if (auto item = self->file_->noteOutcome(outcome)) self->record_.files.push_back(std::move(*item));
    };
}

std::optional<RemovalRecorder::Written> RemovalRecorder::finish() {
    if (record_.files.empty()) {
        file_->remove();
        return std::nullopt;
    }
    auto history = file_->finish(record_, history_);
    return Written{record_, std::move(history), file_->isWrittenDown()};
}

bool RemovalRecorder::finishKilled(const RecordStore<TrashRecord>& history) {
    const auto files = RemovalFile::left(history.fileURL());
    for (const auto& file : files) {
        auto record = file->record<TrashRecord>().value_or(TrashRecord{.id = mac::Uuid::random(), .date = mac::now()});
        auto items = file->items();
        // Unreadable items: the file stays where it is.
        if (!items) continue;
        record.files = std::move(*items);
        record.files.empty() ? file->remove() : void(file->finish(record, history));
    }
    return !files.empty();
}

} // namespace norvale
