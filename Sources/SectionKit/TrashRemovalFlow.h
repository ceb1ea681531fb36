#pragma once

#include "ProgressRelay.h"
#include "TrashHistoryModel.h"
#include "TrashRemovalStage.h"

#include <SafeDelete/TrashTally.h>

#include <functional>
#include <optional>
#include <utility>

namespace norvale {

/// A removal to the Trash, from the question to the result. Each section that moves files keeps one beside its history,
/// as long as the app runs. Main thread only.
///
///     removal.ask();
///     const auto remove = [files](const SafeDeleter& each, auto& progress) {
///         return FileRemover{each}.remove(files, progress);
///     };
///     removal.start(deleter, remove, [this](TrashRemoval removed) -> mac::Task<TrashRemoval> {
///         forget(removed.handledPaths);
///         co_return removed;
///     });
class TrashRemovalFlow {
public:
    using Progress = std::function<void(const TrashRemovalProgress&)>;

    /// The path of the file that a section previews.
    using Preview = mac::Observed<std::optional<std::string>>;

    /// `canRemove` says whether something is checked that can go now. Once it no longer is, as after its disk was
    /// ejected, the question closes by itself. A preview closes when its file was moved.
    TrashRemovalFlow(TrashHistoryModel& trash, std::function<bool()> canRemove, Preview* preview = nullptr);

    const TrashRemovalStage& stage() const { return stage_; }
    bool canAsk() const { return canRemove_(); }
    /// Opens the question, unless there is nothing to ask or a removal is open already.
    void ask();

    /// The user says yes. `remove(deleter, progress)` runs on a worker, on what was checked at this call; its result
    /// has an optional `record`, which is in the history by the time of `apply(removed)`. That updates the list, even
    /// if a new search has begun, and answers what is shown of the removal. Only then is the stage `finished`.
    template <class Remove, class Apply>
    void start(SafeDeleter deleter, Remove remove, Apply apply) {
        if (stage() != TrashRemovalStage::confirming) return;
        stage_ = TrashRemovalStage::running;
        task_ = mac::start(run(std::move(deleter), std::move(remove), std::move(apply)));
    }

    /// What Cancel, Stop and Done do.
    void close();

    /// The last one, as its sheet shows it.
    const std::optional<TrashRemoval>& result() const { return result_; }
    /// The last one as it now stands in the history; null once it has left it.
    const TrashRecord* record() const;

    TrashHistoryModel& trash;

private:
    template <class Remove, class Apply>
    mac::Task<> run(SafeDeleter deleter, Remove remove, Apply apply) {
        const ProgressRelay<TrashRemovalProgress> relay(
            [this](const auto& now) { stage_.setSoon(TrashRemovalStage::runningWith(now)); });
        const Progress progress = [&](const TrashRemovalProgress& now) { relay.report(now); };
        auto removed = co_await trash.removing(std::move(deleter),
                                               [&](const SafeDeleter& each) { return remove(each, progress); });
        result_ = co_await apply(std::move(removed));
        closePreviewOfMoved();
        stage_ = TrashRemovalStage::finished;
    }

    void closePreviewOfMoved();

    const std::function<bool()> canRemove_;
    Preview* const preview_;
    mac::Observed<TrashRemovalStage> stage_;
    mac::Observed<std::optional<TrashRemoval>> result_;
    mac::TaskHandle<> task_;
    const std::shared_ptr<void> questionWatch_;
};

} // namespace norvale
