/*
 * Answers what a redraw asks of a scan and keeps the answers: listings, locks, the last chart and
 * the rows of folded items. children() leads from a row to the rows inside, through folder() for a
 * folder and smallerRows() for a folded row. When needsWorker() says there are too many to order
 * at once, the rows have to come in through setChildren().
 */
#include "SpaceMap.h"

#include "SpaceItemLock.h"
#include "SpaceNavigation.h"

#include <algorithm>
#include <atomic>

namespace norvale {
namespace {

constexpr std::int64_t mostOrderedAtOnce = 10'000; // a few milliseconds

std::atomic<std::uint64_t> nextNumber = 1;

SpaceRow rowOf(const SpaceEntry& entry, DiskTree::Directory parent) {
    if (auto* item = std::get_if<DiskTree::Item>(&entry)) return SpaceRow::of({*item, parent});
    if (std::holds_alternative<SmallerItems>(entry)) return SpaceRow::smallerItemsOf(parent);
    return {SpaceRow::Kind::unscanned, 0, parent};
}

} // namespace

SpaceMap::SpaceMap(SpaceLensScan scan, std::string home) :
    number_(nextNumber++), scan_(std::move(scan)), home_(std::move(home)) {}

std::optional<std::int64_t> SpaceMap::unscanned(DiskTree::Directory directory) const {
    return directory == DiskTree::root ? scan_.unaccountedBytes() : std::nullopt;
}

const SpaceMap::Folder& SpaceMap::folder(DiskTree::Directory directory) const {
    // Inserts an empty Folder that is filled below. References into an unordered_map survive a
    // rehash, so the one returned stays valid while other folders are added.
    auto [found, isNew] = folders_.try_emplace(directory.index);
    auto& folder = found->second;
    if (!isNew) return folder;
    auto listing = buildListing(directory, tree(), unscanned(directory));
    auto rows = std::make_shared<std::vector<SpaceRow>>();
    for (const auto& entry : listing.entries) {
        rows->push_back(rowOf(entry, directory));
        if (auto* smaller = std::get_if<SmallerItems>(&entry)) folder.smaller = *smaller;
    }
    folder.rows = std::move(rows);
    folder.total = listing.total;
    return folder;
}

const SunburstLayout& SpaceMap::chart(DiskTree::Directory center) const {
    // Only one chart is kept: asking for another center replaces the one that an earlier reference
    // points to.
    if (!chart_ || chart_->center != center) chart_ = layoutSunburst(center, tree(), unscanned(center));
    return *chart_;
}

std::int64_t SpaceMap::bytes(const SpaceRow& row) const {
    if (auto item = row.selection()) return tree().itemAllocatedBytes(item->item);
    // Meant for rows of this map's own listings: in a folder where nothing was folded, `smaller`
    // is empty.
    if (row.kind == SpaceRow::Kind::smaller) return folder(row.parent).smaller->bytes;
    return scan_.unaccountedBytes().value_or(0);
}

std::optional<SpaceLensLock> SpaceMap::lock(const SpaceSelection& item) const {
    auto [found, isNew] = locks_.try_emplace(item);
    // An item without a lock is stored too, as an empty value, and so isn't looked up again.
    if (isNew) found->second = itemLock(item, tree(), home_);
    return found->second;
}

bool SpaceMap::canOpen(const SpaceRow& row) const {
    if (row.kind == SpaceRow::Kind::directory) return SpaceNavigation::canOpen({row.index}, tree());
    return row.kind == SpaceRow::Kind::smaller;
}

bool SpaceMap::needsWorker(const SpaceRow& row) const {
    // Rows already stored need no worker, whatever their number. Otherwise 10,000 are ordered on
    // the spot and 10,001 are not.
    return row.kind == SpaceRow::Kind::smaller && !smallerRows_.contains(row.index) &&
           folder(row.parent).smaller->count > mostOrderedAtOnce;
}

SpaceRows SpaceMap::children(const SpaceRow& row) const {
    static const auto none = std::make_shared<const std::vector<SpaceRow>>();
    if (!canOpen(row)) return nullptr;
    if (needsWorker(row)) return none;
    if (row.kind == SpaceRow::Kind::directory) return folder({row.index}).rows;
    auto& rows = smallerRows_[row.index];
    if (!rows) rows = smallerRows(*folder(row.parent).smaller, tree());
    return rows;
}

// Static, with the tree passed in, so it touches none of the map's caches while a worker runs it.
SpaceRows SpaceMap::smallerRows(const SmallerItems& smaller, const DiskTree& tree) {
    auto items = smaller.items(tree);
    auto rows = std::make_shared<std::vector<SpaceRow>>(items.size());
    std::ranges::transform(items, rows->begin(),
                           [&](DiskTree::Item item) { return SpaceRow::of({item, smaller.parent}); });
    return rows;
}

// From here on needsWorker() is false for this row, and children() returns what was stored.
void SpaceMap::setChildren(const SpaceRow& smaller, SpaceRows rows) const {
    smallerRows_[smaller.index] = std::move(rows);
}

} // namespace norvale
