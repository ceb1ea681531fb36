#include "SpaceLensSession.h"

#include <FileScanKit/Log.h>
#include <SectionKit/ProgressRelay.h>
#include <algorithm>
#include <fmt/format.h>

// From checked items to the Trash and back.
namespace norvale {

bool SpaceLensSession::isMarked(const SpaceSelection& item) const {
    return map() && marks_->covers(item, map()->tree());
}

void SpaceLensSession::setMarked(const SpaceSelection& item, bool isOn) {
    if (!map() || map()->lock(item)) return;
    marks_.edit([&](SpaceMarks& marks) { isOn ? marks.check(item, map()->tree()) : marks.uncheck(item); });
}

std::vector<SpaceRemovalTarget> SpaceLensSession::targets() const {
    std::vector<SpaceRemovalTarget> targets;
    if (!map()) return targets;
    for (const SpaceSelection& item : marks_->items())
        targets.push_back({item, item.path(map()->tree()), map()->tree().itemAllocatedBytes(item.item)});
    std::ranges::sort(targets, [](auto& left, auto& right) {
        return left.bytes != right.bytes ? left.bytes > right.bytes : left.url < right.url;
    });
    return targets;
}

SafeDeleter SpaceLensSession::makeDeleter() const {
    return DeletionServices::makeDeleter(DeletionScope::SpaceLensItems{access.homeDirectory});
}

/// Not while items come back: the scan that follows would go on beside the removal.
bool SpaceLensSession::canBeginRemoval() const {
    return !marks_->isEmpty() && phase() == Phase::loaded && !trash.isRestoring();
}

void SpaceLensSession::beginRemoval() {
    if (!canBeginRemoval() || !(removalStage() == SpaceRemovalStage::none)) return;
    removalResult_ = std::nullopt;
    trash.setNotice(std::nullopt);
    removalStage_ = SpaceRemovalStage::confirming;
}

void SpaceLensSession::confirmRemoval() {
    if (!(removalStage() == SpaceRemovalStage::confirming)) return;
    const auto& chosen = *removalTargets;
    if (chosen.empty()) return dismissRemoval(); // the disk has gone meanwhile
    removalStage_ = SpaceRemovalStage(0, std::ssize(chosen));
    removalTask_ = mac::start(runRemoval(chosen));
}

void SpaceLensSession::cancelRemoval() {
    if (removalStage() == SpaceRemovalStage::running)
        removalTask_.cancel();
    else
        dismissRemoval();
}

mac::Task<> SpaceLensSession::runRemoval(std::vector<SpaceRemovalTarget> targets) {
    const auto shown = map_.get();
    const ProgressRelay<SpaceRemovalStage> progress([this](auto& stage) { removalStage_.setSoon(stage); });
    auto removal = co_await trash.removing(makeDeleter(), [&, home = access.homeDirectory](const SafeDeleter& deleter) {
        return SpaceLensRemover{deleter, home}.remove(targets, false, [&](std::size_t done, std::size_t total) {
            progress.report({std::int64_t(done), std::int64_t(total)});
        });
    });
    if (removal.record) co_await takeOff(shown, removal.removed, removal.record->totalBytes());
    removalResult_ = std::move(removal);
    removalStage_ = SpaceRemovalStage::finished;
}

/// The map without what was moved. A worker makes it, and it counts only if the disk is still shown by then.
mac::Task<> SpaceLensSession::takeOff(std::shared_ptr<const SpaceMap> shown, std::vector<SpaceSelection> items,
                                      std::int64_t bytes) {
    auto next = co_await mac::onWorker([&, home = access.homeDirectory, open = *openRows_] {
        auto map = std::make_shared<const SpaceMap>(shown->scan().removing(items, bytes), home);
        for (const SpaceRow& row : open)
            if (row.kind == SpaceRow::Kind::smaller && map->folder(row.parent).smaller && map->needsWorker(row))
                map->setChildren(row, SpaceMap::smallerRows(*map->folder(row.parent).smaller, map->tree()));
        return map;
    });
    if (map_.get() != shown) co_return;
    auto way = *navigation_;
    way.leaveRemoved(next->tree());
    if (way.current != folder()) {
        openRows_ = std::set<SpaceRow>();
        scrollPlace = {};
    }
    marks_.edit([&](SpaceMarks& marks) { marks.remove(items); });
    selectedRows = std::set<SpaceRow>();
    openRows_.edit([&](std::set<SpaceRow>& rows) {
        std::erase_if(rows, [&](const SpaceRow& row) {
            return row.kind == SpaceRow::Kind::smaller && !next->folder(row.parent).smaller;
        });
    });
    navigation_ = std::move(way);
    map_ = next;
    search.setTree(next->scan().tree);
}

const TrashRecord* SpaceLensSession::removalRecord() const {
    const auto& removal = removalResult();
    return removal && removal->record ? trash.record(removal->record->id) : nullptr;
}

void SpaceLensSession::rescanAfterPutBack() {
    if (phase() != Phase::loaded) return;
    const std::string open = map()->tree().directoryPath(folder());
    Log::diskAnatomy.info(
        fmt::format("Put back: rescanning, open folder={} searching={}", open, !search.text().empty()));
    startScan(open);
}

} // namespace norvale
