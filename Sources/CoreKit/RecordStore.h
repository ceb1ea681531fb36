#pragma once

#include "RecordFile.h"

#include <Data/Json.h>

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <expected>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace norvale {

/// A type with JSON coding (see <Data/Json.h>) and an identity.
template <class T>
concept StoredRecord = mac::JsonCodable<T> && requires(const T& record) {
    { record.id == record.id } -> std::convertible_to<bool>;
};

/// A list of records in one JSON file, newest first: the base of every history.
///
/// Nothing here fails towards the caller: a file that can't be read is an empty list, a change that can't be saved is
/// logged and made later, and each change returns the list to show. Stores of the same file may be used at the same
/// time, from any thread.
template <StoredRecord Record>
class RecordStore {
public:
    using Records = std::vector<Record>;
    using ID = decltype(Record::id);

    /// `label` names the list in the log: "Uninstall history".
    RecordStore(std::string fileURL, std::size_t limit, LogChannel log, std::string label) :
        file_(std::move(fileURL), log, std::move(label)), limit_(limit) {}

    const std::string& fileURL() const { return file_.path(); }

    Records load() const {
        auto lock = RecordFile::lock();
        auto content = file_.read();
        return recordsIn(content);
    }

    /// Puts the record in front, in place of an earlier one with its id, and drops the oldest ones beyond the limit.
    Records add(Record record) const { return change(adding(std::move(record))); }

    /// The same for a record that is worth nothing later: if it can't be saved at once, nothing has changed. Answers
    /// the error (see <Files/ErrorCodes.h>).
    std::expected<void, int> addNow(Record record) const {
        auto lock = RecordFile::lock();
        auto content = file_.read();
        apply(adding(std::move(record)), content);
        return file_.write(content);
    }

    /// Puts the record in the place of the one with its id, if there is one.
    Records update(const Record& record) const {
        return change([record](Records& records) {
            std::ranges::replace_if(records, [&](const Record& old) { return old.id == record.id; }, record);
        });
    }

    /// Puts what has become of the record in its place, or takes it out if that is nothing. One that was changed
    /// meanwhile stays as it is.
    Records replace(const Record& record, const std::optional<Record>& now) const {
        return change([record, now](Records& records) {
            const auto found = std::ranges::find(records, record);
            if (found == records.end()) return;
            if (now)
                *found = *now;
            else
                records.erase(found);
        });
    }

    Records remove(const ID& id) const {
        return change(
            [id](Records& records) { std::erase_if(records, [&](const Record& old) { return old.id == id; }); });
    }

    /// Runs the action as soon as all changes so far are in the file: mostly at once, which it answers. The action must
    /// be short, and use no store.
    bool whenSaved(std::function<void()> action) const { return file_.whenSaved(std::move(action)); }

    Records save(Records records) const {
        return change([records = std::move(records)](Records& old) { old = records; });
    }

private:
    using Content = RecordFile::Content;

    auto adding(Record record) const {
        return [record = std::move(record), limit = limit_](Records& records) {
            std::erase_if(records, [&](const Record& old) { return old.id == record.id; });
            records.insert(records.begin(), record);
            if (records.size() > limit)
                records.erase(records.begin() + static_cast<std::ptrdiff_t>(limit), records.end());
        };
    }

    Records recordsIn(Content& content) const {
        auto records = mac::fromJson<Records>(content.json);
        if (records) return std::move(*records);
        file_.logDamage(records.error());
        content.state = RecordFile::State::damaged;
        return {};
    }

    template <class Change>
    Records apply(const Change& change, Content& content) const {
        auto records = recordsIn(content);
        change(records);
        content.json = mac::toJson(records);
        return records;
    }

    /// The change may be made again, on what is in the file by then.
    template <class Change>
    Records change(Change change) const {
        auto lock = RecordFile::lock();
        auto content = file_.read();
        auto records = apply(change, content);
        if (!file_.write(content))
            file_.changeLater(
                [self = *this, change = std::move(change)](Content& later) { self.apply(change, later); });
        return records;
    }

    RecordFile file_;
    std::size_t limit_;
};

} // namespace norvale
