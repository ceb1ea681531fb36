#pragma once

#include "TrashNoun.h"

#include <CoreKit/RecordStore.h>
#include <SafeDelete/TrashRestorer.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// What a section moved to the Trash lately, and the way back. Each section that moves files keeps one as long as the
/// app runs, with a history file of its own. Main thread only.
class TrashHistoryModel {
public:
    using MakeRestorer = std::function<TrashRestorer()>;

    TrashHistoryModel(const std::string& fileName, LogChannel log, TrashNoun noun, MakeRestorer makeRestorer);

    const TrashNoun noun;
    /// Receives what a put back brought back, if anything.
    std::function<void(const std::vector<TrashedItem>&)> onRestored = [](auto&) {};

    /// The latest first.
    const std::vector<TrashRecord>& records() const { return records_; }
    /// The entry with this id as it now stands: smaller after a put back, null once it has left the history.
    const TrashRecord* record(const mac::Uuid& id) const;
    bool isRestoring() const { return isRestoring_; }
    /// How the last put back went.
    const std::optional<std::string>& notice() const { return notice_; }
    /// A new removal clears the notice.
    void setNotice(std::optional<std::string> notice) { notice_ = std::move(notice); }

    void add(const TrashRecord& record);
    /// From the list only; the Trash keeps its files.
    void remove(const TrashRecord& record);
    /// Starts moving the files back to where they were; ignored while another put back runs.
    void putBack(const TrashRecord& record);

private:
    mac::Task<void> restore(TrashRestorer restorer, TrashRecord record);

    RecordStore<TrashRecord> store_;
    MakeRestorer makeRestorer_;
    mac::Observed<std::vector<TrashRecord>> records_;
    mac::Observed<bool> isRestoring_ = false;
    mac::Observed<std::optional<std::string>> notice_;
};

} // namespace norvale
