#pragma once

#include <CoreKit/RecordStore.h>
#include <SafeDelete/DeletionReport.h>
#include <SafeDelete/TrashRecord.h>
#include <Tasks/Workers.h>

#include <chrono>
#include <memory>
#include <mutex>

namespace norvale {

/// Writes the history's entry of a removal while its files still move: a removal that is cut off, however, can be put
/// back as far as it came. The first file is written at once, later ones so seldom that writing takes at most a tenth
/// of the time. Made anew for each removal.
class RemovalRecorder : public std::enable_shared_from_this<RemovalRecorder> {
public:
    explicit RemovalRecorder(RecordStore<TrashRecord> store) : store_(std::move(store)) {}

    /// From the thread that moves the files.
    void note(const DeletionOutcome& outcome);

    struct Written {
        TrashRecord record;
        std::vector<TrashRecord> history; ///< the whole list, as it now stands
    };
    /// Writes the complete entry, as the section tells it, under the id that it has had all along. Nothing when no file
    /// went to the Trash. Blocks: for workers.
    std::optional<Written> finish(std::optional<TrashRecord> told);

private:
    using Clock = std::chrono::steady_clock;

    void saveSoon();
    void save();

    const RecordStore<TrashRecord> store_;
    mac::SerialQueue queue_;
    std::mutex mutex_;
    TrashRecord record_{.id = mac::Uuid::random(), .date = mac::now()};
    Clock::time_point nextSave_{};
    bool isSaving_ = false;
    bool isFinished_ = false;
};

} // namespace norvale
