/*
 * Decides when the question may open and what closing means at each stage, and matches the last
 * result with the preview and the history.
 */
#include "TrashRemovalFlow.h"

#include <Files/Path.h>

#include <algorithm>

namespace norvale {

// questionWatch_ is declared last, so the members its callback reads exist before it subscribes.
TrashRemovalFlow::TrashRemovalFlow(TrashHistoryModel& history, std::function<bool()> canRemove, Preview* preview) :
    trash(history),
    canRemove_(std::move(canRemove)),
    preview_(preview),
    questionWatch_(mac::Observation::subscribe([this] {
        if (stage() == TrashRemovalStage::confirming && !canRemove_()) close();
    })) {}

void TrashRemovalFlow::ask() {
    if (stage() != TrashRemovalStage::none || !canRemove_()) return;
    result_ = std::nullopt;
    trash.setNotice(std::nullopt);
    stage_ = TrashRemovalStage::confirming;
}

void TrashRemovalFlow::close() {
    // Cancelling leaves the stage at running; `run` still sets the result and the finished stage.
    if (stage() == TrashRemovalStage::running)
        task_.cancel();
    else
        stage_ = TrashRemovalStage::none;
}

// Moving the folder "/a/b" also closes the preview of "/a/b/c.pdf", hence the test for paths
// inside.
void TrashRemovalFlow::closePreviewOfMoved() {
    if (!preview_ || !preview_->get() || !result()->record) return;
    const std::string& shown = *preview_->get();
    const bool isMoved = std::ranges::any_of(result()->record->files, [&](const TrashedItem& item) {
        return item.original == shown || mac::isInside(shown, item.original);
    });
    if (isMoved) *preview_ = std::nullopt;
}

const TrashRecord* TrashRemovalFlow::record() const {
    const auto& removal = result();
    return removal && removal->record ? trash.record(removal->record->id) : nullptr;
}

} // namespace norvale
