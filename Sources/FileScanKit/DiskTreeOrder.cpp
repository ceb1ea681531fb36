/*
 * Puts the children of a directory in order of size, and settles equal sizes by name. `Largest`
 * first narrows the candidates to those that can still appear in the result, then `orderEqualOnes`
 * walks the sorted sizes and hands each run of equal ones to `NameOrder`. That class tries cheap
 * keys and falls back to full ones for the whole run. Names are therefore read only where sizes
 * tie.
 */
#include "DiskTree.h"

#include <Tasks/Workers.h>
#include <Text/Compare.h>
#include <Text/FinderKey.h>
#include <algorithm>
#include <limits>
#include <thread>

namespace norvale {
namespace {

// The size is kept beside the item so that sorting needs no lookup in the tree.
struct Sized {
    std::int64_t bytes;
    DiskTree::Item item;
};

/// The `limit` largest of all that are added, and every other one as large as the smallest of them.
class Largest {
public:
    explicit Largest(std::size_t limit) : limit_(limit) {}

    void add(std::int64_t bytes, DiskTree::Item item) {
        // Equal to the smallest is still let in, because the name decides later which of the equal
        // ones belong within the limit.
        if (bytes < smallest_) return;
        if (kept_.size() >= nextCut_) cut();
        kept_.push_back({bytes, item});
    }

    std::vector<Sized> finish() {
        cut();
        std::ranges::stable_sort(kept_, std::greater(), &Sized::bytes);
        return std::move(kept_);
    }

private:
    // Needs a limit of at least 1 once anything is kept. With a limit of 2 and the sizes 9, 3, 7,
    // 7, the smallest of the two largest is 7, so 3 is dropped and three entries stay.
    void cut() {
        if (limit_ < kept_.size()) {
            std::ranges::nth_element(kept_, kept_.begin() + static_cast<std::ptrdiff_t>(limit_), std::greater(),
                                     &Sized::bytes);
            // The first one beyond the limit may be as large as the last one within.
            auto last = std::ranges::min_element(kept_.begin(), kept_.begin() + static_cast<std::ptrdiff_t>(limit_), {},
                                                 &Sized::bytes);
            smallest_ = last->bytes;
            std::erase_if(kept_, [&](const Sized& each) { return each.bytes < smallest_; });
        }
        // Waiting until the kept entries have doubled keeps the cost per added item low, even when
        // many ties leave far more than the limit.
        nextCut_ = std::max<std::size_t>(2 * kept_.size(), 4096);
    }

    const std::size_t limit_;
    std::vector<Sized> kept_;
    std::int64_t smallest_ = std::numeric_limits<std::int64_t>::min();
    std::size_t nextCut_ = 4096;
};

/// Puts the first `count` of some items in the Finder's order.
class NameOrder {
public:
    NameOrder(const DiskTree& tree, std::span<Sized> items, std::size_t count) :
        tree_(tree), items_(items), count_(count) {}

    void apply() {
        if (!withQuickKeys()) withFullKeys();
    }

private:
    template <class Key>
    struct Keyed {
        Key key;
        DiskTree::Item item;
    };

    // Returns false at the first name without a quick key. Nothing has been written to `items_` by
    // then, so the full keys can start afresh.
    bool withQuickKeys() {
        std::vector<Keyed<mac::FinderKey>> order;
        order.reserve(items_.size());
        for (const auto& each : items_) {
            auto key = mac::quickFinderKey(tree_.nameBytes(each.item));
            if (!key) return false;
            order.push_back({*key, each.item});
        }
        sort(order, [&](const auto& left, const auto& right) {
            if (left.key != right.key) return left.key < right.key;
            // Equal quick keys don't prove equal names, so the names themselves are compared. If
            // these are equal too, directories come before files and lower rows first, which makes
            // the result repeatable.
            auto names = mac::compareLikeFinder(tree_.nameBytes(left.item), tree_.nameBytes(right.item));
            return names != 0 ? names < 0 : left.item < right.item;
        });
        return true;
    }

    /// A microsecond for each name: shared out when there are many.
    void withFullKeys() {
        std::vector<Keyed<std::string>> order(items_.size());
        constexpr std::size_t share = 4096;
        // 10,000 items ask for 10,000 / 4096 + 1 = 3 workers, if the machine has as many threads.
        // Worker 1 then takes rows 1, 4, 7 and so on, so no two write to the same row.
        auto workers = std::min<std::size_t>(items_.size() / share + 1, std::thread::hardware_concurrency());
        mac::parallel(static_cast<int>(workers), [&](int worker) {
            for (auto i = static_cast<std::size_t>(worker); i < order.size(); i += workers)
                order[i] = {mac::finderSortKey(tree_.itemName(items_[i].item)), items_[i].item};
        });
        sort(order, [](const auto& left, const auto& right) {
            return std::tie(left.key, left.item) < std::tie(right.key, right.item);
        });
    }

    template <class Key, class Less>
    void sort(std::vector<Keyed<Key>>& order, Less less) {
        std::ranges::partial_sort(order, order.begin() + static_cast<std::ptrdiff_t>(count_), less);
        // The sizes needn't move, as they are equal throughout the run. Places from `count_` on
        // keep their old items and may repeat one from the front, so they must not be used
        // afterwards.
        for (std::size_t i = 0; i < count_; ++i)
            items_[i].item = order[i].item;
    }

    const DiskTree& tree_;
    std::span<Sized> items_;
    std::size_t count_;
};

/// Comparing names is slow, and most sizes differ: only items of one size are put in the order of their names, and only
/// the first `count` of all.
void orderEqualOnes(const DiskTree& tree, std::span<Sized> items, std::size_t count) {
    for (std::size_t start = 0; start < count;) {
        auto next = start;
        // The run is followed past `count`, since a name from beyond may belong before it. With a
        // count of 2 and the sizes 9, 7, 7, both sevens are compared but only one place is filled.
        while (next < items.size() && items[next].bytes == items[start].bytes)
            ++next;
        if (next - start > 1)
            NameOrder(tree, items.subspan(start, next - start), std::min(next, count) - start).apply();
        start = next;
    }
}

} // namespace

std::vector<DiskTree::Item> DiskTree::sortedChildren(Directory directory, std::optional<std::size_t> limit) const {
    // `Largest` can't work with a limit of zero. No limit at all is a different case and becomes
    // the highest possible number, with which nothing is cut.
    if (limit == 0) return {};
    Largest largest(limit.value_or(std::numeric_limits<std::size_t>::max()));
    for (auto each : subdirectories(directory))
        if (!directoryState(each).contains(DirectoryState::removed)) largest.add(directoryAllocatedBytes(each), each);
    for (auto each : directoryFiles(directory))
        if (!fileState(each).contains(FileState::removed)) largest.add(fileAllocatedBytes(each), each);
    auto found = largest.finish();
    std::vector<Item> items(std::min(limit.value_or(found.size()), found.size()), root);
    orderEqualOnes(*this, found, items.size());
    for (std::size_t i = 0; i < items.size(); ++i)
        items[i] = found[i].item;
    return items;
}

void DiskTree::sort(std::vector<Item>& items) const {
    // With the number of items as its limit nothing is dropped, so exactly as many come back as
    // went in, removed ones included.
    Largest largest(items.size());
    for (auto item : items)
        largest.add(itemAllocatedBytes(item), item);
    auto found = largest.finish();
    orderEqualOnes(*this, found, found.size());
    std::ranges::transform(found, items.begin(), &Sized::item);
}

} // namespace norvale
