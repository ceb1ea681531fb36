#pragma once

#include "DeletionReport.h"
#include "LeavingItem.h"
#include "TrashRecord.h"

#include <CoreKit/RecordStore.h>
#include <Files/Descriptor.h>

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// What one removal does, line by line, in a file of its own beside the history. If the program is killed, the next
/// start finds there what the history lacks.
///
///     auto file = RemovalFile::beside(history.fileURL());
///     file->begin(record.toJson());      // what the entry will say besides its items
///     file->noteLeaving(path);           // before an item moves
///     file->noteOutcome(outcome);        // and after it
///     file->finish(record, history);
///
/// One thread at a time.
class RemovalFile : public std::enable_shared_from_this<RemovalFile> {
public:
    using Pointer = std::shared_ptr<RemovalFile>;

    /// For a new removal. The file is made with its first line.
    static Pointer beside(const std::string& history);
    explicit RemovalFile(std::string path) : path_(std::move(path)) {}

    /// The record without its items. A later one takes its place.
    void begin(const mac::Json& record);
    /// See LeavingItem::at.
    std::optional<LeavingItem> noteLeaving(const std::string& path, std::optional<std::int64_t> bytes = {});
    /// Nothing for an item that didn't go to the Trash.
    std::optional<TrashedItem> noteOutcome(const DeletionOutcome& outcome);

    /// Puts the complete record into the history and answers that. The file goes as soon as the history is saved.
    template <StoredRecord Record>
    std::vector<Record> finish(const Record& record, const RecordStore<Record>& history);
    /// False after `finish` if neither the history nor this file took all of it, for want of room: the way back may
    /// then end with the program.
    bool isWrittenDown() const { return isInHistory_ || unwritten_.empty(); }
    /// For a removal that moved nothing. A file of which not all was understood stays: it may tell otherwise.
    void remove() const;

    /// The files of removals whose program was killed, the oldest first. One that can't be read just now is left to the
    /// next start.
    static std::vector<Pointer> left(const std::string& history);
    /// The record that such a removal began with; nothing if it didn't come so far.
    template <StoredRecord Record>
    std::optional<Record> record();
    /// All that it moved to the Trash, also what it couldn't note any more. Nothing while such an item may lie in a
    /// Trash that can't be read: then the file is for a later start.
    std::optional<std::vector<TrashedItem>> items();

private:
    enum class Line : std::uint8_t { record, leaving, trashed };

    /// Keeps the file for this program as long as that runs. Fails if another has it.
    bool open(int flags);
    void write(Line line, const mac::Json& value);
    template <mac::JsonCodable Value>
    std::vector<Value> read(Line line);
    std::vector<mac::Json> lines(Line line);
    /// Once its entry is in the history.
    void removeFinished() const;

    std::string path_;
    mac::Descriptor file_;
    std::string unwritten_; ///< for want of room
    std::string left_;      ///< what a killed removal wrote
    bool isUnderstood_ = true;
    bool isInHistory_ = false;
};

// The templates' bodies.

template <StoredRecord Record>
std::vector<Record> RemovalFile::finish(const Record& record, const RecordStore<Record>& history) {
    auto records = history.add(record);
    isInHistory_ = history.whenSaved([self = shared_from_this()] { self->removeFinished(); });
    return records;
}

template <StoredRecord Record>
std::optional<Record> RemovalFile::record() {
    auto records = read<Record>(Line::record);
    if (records.empty()) return std::nullopt;
    return std::move(records.back());
}

template <mac::JsonCodable Value>
std::vector<Value> RemovalFile::read(Line line) {
    std::vector<Value> values;
    for (const mac::Json& json : lines(line)) {
        auto value = Value::fromJson(json);
        isUnderstood_ = isUnderstood_ && value;
        if (value) values.push_back(std::move(*value));
    }
    return values;
}

} // namespace norvale
