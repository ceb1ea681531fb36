#pragma once

#include "RecordFile.h"

#include <Data/Json.h>

#include <algorithm>
#include <concepts>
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
/// Nothing here fails towards the caller: a file that can't be read is an empty list, a failed save is logged and made
/// up for later, and each change returns the list to show. Stores of the same file may be used at the same time, from
/// any thread.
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
        return read().first;
    }

    /// Puts the record in front, in place of an earlier one with its id, and drops the oldest ones beyond the limit.
    Records add(Record record) const {
        return change([&](Records& records) {
            std::erase_if(records, [&](const Record& old) { return old.id == record.id; });
            records.insert(records.begin(), std::move(record));
            if (records.size() > limit_)
                records.erase(records.begin() + static_cast<std::ptrdiff_t>(limit_), records.end());
        });
    }

    /// Puts the record in the place of the one with its id, if there is one.
    Records update(const Record& record) const {
        return change([&](Records& records) {
            std::ranges::replace_if(records, [&](const Record& old) { return old.id == record.id; }, record);
        });
    }

    Records remove(const ID& id) const {
        return change(
            [&](Records& records) { std::erase_if(records, [&](const Record& old) { return old.id == id; }); });
    }

    /// Runs the action as soon as all changes so far are in the file: mostly at once, which it answers. The action must
    /// be short, and use no store.
    bool whenSaved(std::function<void()> action) const { return file_.whenSaved(std::move(action)); }

    Records save(Records records) const {
        return change([&](Records& old) { old = std::move(records); });
    }

private:
    std::pair<Records, bool> read() const {
        auto content = file_.read();
        if (content.state != RecordFile::State::sound) return {Records(), content.state == RecordFile::State::damaged};
        auto records = mac::fromJson<Records>(content.json);
        if (records) return {std::move(*records), false};
        file_.logDamage(records.error());
        return {Records(), true};
    }

    template <class Change>
    Records change(Change apply) const {
        auto lock = RecordFile::lock();
        auto [records, isDamaged] = read();
        apply(records);
        file_.write(mac::toJson(records), isDamaged);
        return std::move(records);
    }

    RecordFile file_;
    std::size_t limit_;
};

} // namespace norvale
