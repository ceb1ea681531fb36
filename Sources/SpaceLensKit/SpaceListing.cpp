/*
 * Builds the rows of one folder: the largest children one by one, a long tail of small ones folded
 * into a single row, and unscanned space placed by size. buildListing() fetches only as many
 * sorted children as that decision needs; SmallerItems::items() sorts the whole folder, on demand.
 */
#include "SpaceListing.h"

#include <algorithm>

namespace norvale {
namespace {

constexpr double minimumShare = 0.005;
constexpr std::size_t alwaysShown = 12;
constexpr std::size_t maximumShown = 300;
constexpr std::size_t mostSmallRows = 10; // more of them are folded

// Removed items can still be in the tree with a flag, so plain sizes would count them.
std::int64_t visibleChildCount(DiskTree::Directory directory, const DiskTree& tree) {
    auto directories = std::ranges::count_if(tree.subdirectories(directory), [&](DiskTree::Directory each) {
        return !tree.directoryState(each).contains(DirectoryState::removed);
    });
    auto files = std::ranges::count_if(tree.directoryFiles(directory), [&](DiskTree::File each) {
        return !tree.fileState(each).contains(FileState::removed);
    });
    return directories + files;
}

/// How many of the children, largest first, are shown one by one.
std::size_t shownCount(const std::vector<DiskTree::Item>& children, std::int64_t total, const DiskTree& tree) {
    auto threshold = static_cast<std::int64_t>(static_cast<double>(total) * minimumShare);
    std::size_t count = 0;
    for (; count < std::min(children.size(), maximumShown); ++count) {
        auto bytes = tree.itemAllocatedBytes(children[count]);
        // The first 12 need only hold some bytes; from the 13th on each must reach 0.5% of the
        // total, 5 MB of 1 GB. Largest come first, so the first that fails ends the count.
        if (bytes <= 0 || (count >= alwaysShown && bytes < threshold)) break;
    }
    return count;
}

} // namespace

std::vector<DiskTree::Item> SmallerItems::items(const DiskTree& tree) const {
    auto items = tree.sortedChildren(parent);
    // The min keeps the range valid when the folder has fewer children than `first`.
    items.erase(items.begin(), items.begin() + static_cast<std::ptrdiff_t>(std::min(first, items.size())));
    return items;
}

std::int64_t entryBytes(const SpaceEntry& entry, const DiskTree& tree) {
    if (auto* item = std::get_if<DiskTree::Item>(&entry)) return tree.itemAllocatedBytes(*item);
    if (auto* smaller = std::get_if<SmallerItems>(&entry)) return smaller->bytes;
    return std::get<UnscannedSpace>(entry).bytes;
}

SpaceListing buildListing(DiskTree::Directory directory, const DiskTree& tree, std::optional<std::int64_t> unscanned) {
    auto unscannedBytes = std::max<std::int64_t>(0, unscanned.value_or(0));
    auto rest = tree.directoryAllocatedBytes(directory);
    SpaceListing listing{.directory = directory, .total = rest + unscannedBytes};

    // More children than these can't be shown one by one.
    auto children = tree.sortedChildren(directory, maximumShown + mostSmallRows + 1);
    auto shown = shownCount(children, listing.total, tree);
    listing.entries.assign(children.begin(), children.begin() + static_cast<std::ptrdiff_t>(shown));
    // What the shown children leave over is the size of the folded row. Unscanned space joins the
    // entries later, as it isn't part of the folder's bytes.
    for (const auto& entry : listing.entries)
        rest -= entryBytes(entry, tree);
    if (unscannedBytes > 0) {
        // Goes before the first smaller entry: 20 lands between 30 and 10.
        auto place = std::ranges::find_if(
            listing.entries, [&](const SpaceEntry& entry) { return entryBytes(entry, tree) < unscannedBytes; });
        listing.entries.insert(place, UnscannedSpace{unscannedBytes});
    }
    // With 300 shown, a folder of 310 still gives its last 10 their own rows. With 311 fetched, 11
    // are left over and folded, and their true number is counted separately.
    if (children.size() - shown <= mostSmallRows)
        listing.entries.insert(listing.entries.end(), children.begin() + static_cast<std::ptrdiff_t>(shown),
                               children.end());
    else
        listing.entries.push_back(SmallerItems{
            directory, shown, visibleChildCount(directory, tree) - static_cast<std::int64_t>(shown), rest});
    return listing;
}

} // namespace norvale
