#pragma once

#include "DeletionServices.h"
#include "RemovalRecorder.h"
#include "RunningWork.h"
#include "TrashNoun.h"

#include <CoreKit/RecordStore.h>
#include <SafeDelete/TrashRestorer.h>
#include <Tasks/Observed.h>
#include <Tasks/Task.h>

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvale {

/// What a section moved to the Trash lately, and the way back. Each section that moves files keeps one as long as the
/// app runs, with a history file of its own. The app doesn't quit while files move, there or back. Main thread only.
class TrashHistoryModel final : public RunningWork {
public:
    using MakeRestorer = std::function<TrashRestorer(const TrashRecord&)>;
    using Records = std::vector<TrashRecord>;

    TrashHistoryModel(const std::string& fileName, LogChannel log, TrashNoun noun, MakeRestorer makeRestorer);
    ~TrashHistoryModel() override;

    const TrashNoun noun;
    /// Receives what a put back brought back, if anything.
    std::function<void(const std::vector<TrashedItem>&)> onRestored = [](auto&) {};

    /// The latest first. None yet right after the start: a worker reads them.
    const Records& records() const { return *records_.get(); }
    /// The entry with this id as it now stands: smaller after a put back, null once it has left the history.
    const TrashRecord* record(const mac::Uuid& id) const;
    /// Whether this removal couldn't be written down when it ended, and isn't back yet.
    bool isUnwritten(const mac::Uuid& id) const { return record(id) && unwritten_.contains(id); }
    /// Whether an entry's files can be put back, as last seen while the list was shown. Nothing before the first look.
    std::optional<TrashRecord::Availability> availability(const TrashRecord& record) const;
    /// The list is read again as it is shown: its file may not have been readable before. While it is shown, a worker
    /// looks after each change, and when a disk comes or goes.
    void setShown(bool isShown);
    /// Looks again at once: other apps may have emptied the Trash.
    void look();

    bool isRestoring() const { return isRestoring_; }
    /// How the last put back went.
    const std::optional<std::string>& notice() const { return notice_; }
    /// A new removal clears the notice.
    void setNotice(std::optional<std::string> notice) { notice_ = std::move(notice); }

    /// Moves files to the Trash as part of the current task: runs `remove` on a worker, with the deleter. Answers its
    /// result, whose optional `record` is in the history by then. What was moved before the app is killed can be put
    /// back after the next start. One at a time.
    ///
    ///     auto removal = co_await trash.removing(deleter, [&](const SafeDeleter& deleter) {
    ///         return FileRemover{deleter}.remove(files);
    ///     });
    template <class Remove>
    mac::Task<std::invoke_result_t<Remove&, const SafeDeleter&>> removing(SafeDeleter deleter, Remove remove) {
        auto recorder = begin(deleter);
        auto result = co_await mac::onWorker([&] { return remove(std::as_const(deleter)); });
        result.record = co_await finish(std::move(recorder));
        co_return result;
    }

    /// In place of an entry with the same id.
    void add(const TrashRecord& record);
    /// From the list only; the Trash keeps its files.
    void remove(const TrashRecord& record);
    /// Starts moving the files back to where they were; ignored while another put back runs.
    void putBack(const TrashRecord& record);

    bool mustFinish() const override { return isRestoring_ || removal_.get() || changesUnderWay_ > 0; }
    /// A put back goes on to its end.
    void stopEarly() override {
        if (removal_.get()) removal_.get()->cancel();
    }

private:
    std::shared_ptr<RemovalRecorder> begin(SafeDeleter& deleter);
    mac::Task<std::optional<TrashRecord>> finish(std::shared_ptr<RemovalRecorder> recorder);
    mac::Task<> restore(TrashRestorer restorer, TrashRecord record);
    mac::Task<> catchUp();
    mac::Task<> readAgain();
    void stopLooking();
    mac::Task<> findAvailability(std::shared_ptr<const TrashRecord> record);
    /// Runs a change of the history file on a worker. It answers the new list.
    mac::Task<> change(std::function<Records()> work);
    /// Shows what a worker reads, or what stands in the file by then if the list was changed meanwhile.
    mac::Task<> show(std::function<Records()> read);
    void setRecords(Records records);

    RecordStore<TrashRecord> store_;
    MakeRestorer makeRestorer_;
    /// Workers read it, too. Never null.
    mac::Observed<std::shared_ptr<const Records>> records_;
    std::set<mac::Uuid> unwritten_;
    mac::Observed<std::map<mac::Uuid, TrashRecord::Availability>> availability_;
    std::shared_ptr<void> volumeObserver_; ///< while the list is shown
    mac::TaskHandle<> catchingUp_, reading_;
    std::vector<mac::TaskHandle<>> looking_;
    mac::Observed<int> changesUnderWay_ = 0;
    mac::Observed<bool> isRestoring_ = false;
    mac::Observed<std::shared_ptr<mac::RunningTask>> removal_; ///< the task that moves files now
    mac::Observed<std::optional<std::string>> notice_;
};

} // namespace norvale
