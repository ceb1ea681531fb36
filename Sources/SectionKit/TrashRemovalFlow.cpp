#include "TrashRemovalFlow.h"

namespace norvale {

TrashRemovalFlow::TrashRemovalFlow(TrashHistoryModel& history, std::function<bool()> canRemove) :
    trash(history), canRemove_(std::move(canRemove)), questionWatch_(mac::Observation::subscribe([this] {
        if (stage() == TrashRemovalStage::confirming && !canRemove_()) close();
    })) {}

void TrashRemovalFlow::ask() {
    if (stage() != TrashRemovalStage::none || !canRemove_()) return;
    result_ = std::nullopt;
    trash.setNotice(std::nullopt);
    stage_ = TrashRemovalStage::confirming;
}

void TrashRemovalFlow::close() {
    if (stage() == TrashRemovalStage::running)
        task_.cancel();
    else
        stage_ = TrashRemovalStage::none;
}

const TrashRecord* TrashRemovalFlow::record() const {
    const auto& removal = result();
    return removal && removal->record ? trash.record(removal->record->id) : nullptr;
}

} // namespace norvale
