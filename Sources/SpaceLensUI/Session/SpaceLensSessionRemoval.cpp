/*
 * Takes checked items from marks to removal and then out of the map. targets turns the marks into
 * a sorted list, confirmRemoval gives a copy of it to the removal flow, and takeOff swaps in a map
 * without the moved items, so no new scan is needed. Putting items back does need one, which
 * rescanAfterPutBack starts.
 */
#include "SpaceLensSession.h"

#include <FileScanKit/Log.h>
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
    // Equal sizes are ordered by path, so the list doesn't jump about: 5 GB at /b, 5 GB at /a and
    // 9 GB at /c come out as /c, /a, /b.
    std::ranges::sort(targets, [](auto& left, auto& right) {
        return left.bytes != right.bytes ? left.bytes > right.bytes : left.url < right.url;
    });
    return targets;
}

/// Not while items come back: the scan that follows would go on beside the removal.
bool SpaceLensSession::canRemove() const {
    return !marks_->isEmpty() && phase() == Phase::loaded && !trash.isRestoring();
}

void SpaceLensSession::confirmRemoval() {
    // Targets and map are captured now. Later checks don't change this removal, and takeOff can
    // tell whether the same map is still shown.
    removal.start(
        DeletionServices::makeDeleter(DeletionScope::SpaceLensItems{access.homeDirectory}),
        [targets = *removalTargets, home = access.homeDirectory](const SafeDeleter& deleter,
                                                                 const TrashRemovalFlow::Progress& progress) {
            return SpaceLensRemover{deleter, home}.remove(targets, false, [&](std::size_t done, std::size_t total) {
                progress({std::int64_t(done), std::int64_t(total)});
            });
        },
        [this, shown = map_.get()](SpaceLensRemoval removed) -> mac::Task<TrashRemoval> {
            // Without a record the map stays as it is.
            if (removed.record) co_await takeOff(shown, removed.removed, removed.record->totalBytes());
            co_return removed.summary();
        });
}

/// The map without what was moved. A worker makes it, and it counts only if the disk is still shown by then.
mac::Task<> SpaceLensSession::takeOff(std::shared_ptr<const SpaceMap> shown, std::vector<SpaceSelection> items,
                                      std::int64_t bytes) {
    auto next = co_await mac::onWorker([&, home = access.homeDirectory, open = *openRows_] {
        auto map = std::make_shared<const SpaceMap>(shown->scan().removing(items, bytes), home);
        // setOpenRows orders only newly opened groups, so those already open get their rows here,
        // before the new map is shown. Old row numbers are used in the new map, so removing has to
        // keep them.
        for (const SpaceRow& row : open)
            if (row.kind == SpaceRow::Kind::smaller && map->folder(row.parent).smaller && map->needsWorker(row))
                map->setChildren(row, SpaceMap::smallerRows(*map->folder(row.parent).smaller, map->tree()));
        return map;
    });
    // After another scan the numbers in items mean nothing to the map now shown.
    if (map_.get() != shown) co_return;
    auto way = *navigation_;
    way.leaveRemoved(next->tree());
    // The open folder may itself have been moved. Compare before navigation_ is assigned, since
    // folder() reads it.
    if (way.current != folder()) {
        openRows_ = std::set<SpaceRow>();
        scrollPlace = {};
    }
    // Only moved items lose their check; the others stay checked.
    marks_.edit([&](SpaceMarks& marks) { marks.remove(items); });
    selectedRows = std::set<SpaceRow>();
    // A folder may have lost its group, and a row for it would lead to an empty smaller.
    openRows_.edit([&](std::set<SpaceRow>& rows) {
        std::erase_if(rows, [&](const SpaceRow& row) {
            return row.kind == SpaceRow::Kind::smaller && !next->folder(row.parent).smaller;
        });
    });
    navigation_ = std::move(way);
    map_ = next;
    search.setTree(next->scan().tree);
}

void SpaceLensSession::rescanAfterPutBack() {
    if (phase() != Phase::loaded) return;
    // The path is taken before startScan, which drops the map.
    const std::string open = map()->tree().directoryPath(folder());
    Log::diskAnatomy.info(
        fmt::format("Put back: rescanning, open folder={} searching={}", open, !search.text().empty()));
    startScan(open);
}

} // namespace norvale
