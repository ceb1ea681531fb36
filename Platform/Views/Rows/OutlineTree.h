#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

namespace mac {

/// The visible rows of an outline, found by their number without being listed: what is kept are the open items alone,
/// so that a redraw costs the same however many rows they hold.
template <class T, class Id>
class OutlineTree {
public:
    using Items = std::shared_ptr<const std::vector<T>>;
    /// Where the rows come from.
    struct Source {
        std::function<Id(const T&)> idOf;
        /// The items inside one, or null.
        std::function<Items(const T&)> children;
    };
    struct Row {
        const T& item;
        int depth;
        bool isOpen;
    };

    /// Takes over what changed since the last call. `hint` is the row that was opened last, if it is known.
    void update(const Items& items, const std::set<Id>& open, const Source& source, std::optional<std::size_t> hint) {
        if (!root_.items || root_.items != items) {
            root_ = {.items = items};
            fill(root_, open, source);
        } else {
            apply(open, source, hint);
            refresh(root_, open, source);
        }
        open_ = open;
    }

    std::size_t count() const { return root_.count; }
    Row row(std::size_t number) const {
        const Branch* branch = &root_;
        for (int depth = 0;; ++depth) {
            auto [index, inside, rest] = branch->find(number);
            if (!inside || rest == 0) return {(*branch->items)[index], depth, inside != nullptr};
            branch = inside;
            number = rest - 1;
        }
    }
    /// The row that holds another one, if any does.
    std::optional<std::size_t> parent(std::size_t number) const {
        const Branch* branch = &root_;
        std::optional<std::size_t> holder;
        for (std::size_t before = 0;;) {
            auto [index, inside, rest] = branch->find(number - before);
            if (!inside || rest == 0) return holder;
            holder = number - rest;
            before = *holder + 1;
            branch = inside;
        }
    }

private:
    /// The items inside one that is open.
    struct Branch {
        Items items;
        /// Those among them that are open, by their place.
        std::map<std::size_t, std::unique_ptr<Branch>> open = {};
        /// For each of those its number among the rows here.
        std::vector<std::pair<std::size_t, typename std::map<std::size_t, std::unique_ptr<Branch>>::const_iterator>>
            starts = {};
        std::size_t count = 0;

        struct Found {
            std::size_t index;
            const Branch* inside;
            /// 0 for the item itself, else how far below it.
            std::size_t rest;
        };
        Found find(std::size_t number) const {
            auto next = std::ranges::upper_bound(starts, number, {}, [](auto& start) { return start.first; });
            if (next == starts.begin()) return {number, nullptr, 0};
            auto& [start, entry] = *std::prev(next);
            auto rest = number - start;
            if (rest <= entry->second->count) return {entry->first, entry->second.get(), rest};
            return {entry->first + rest - entry->second->count, nullptr, 0};
        }
        void countRows() {
            starts.clear();
            count = 0;
            std::size_t counted = 0;
            for (auto entry = open.cbegin(); entry != open.cend(); ++entry) {
                count += entry->first - counted;
                starts.emplace_back(count, entry);
                count += 1 + entry->second->count;
                counted = entry->first + 1;
            }
            count += items ? items->size() - counted : 0;
        }
    };

    /// Finds the open items inside a branch that is new.
    void fill(Branch& branch, const std::set<Id>& open, const Source& source) {
        for (std::size_t i = 0; !open.empty() && branch.items && i < branch.items->size(); ++i) {
            auto& item = (*branch.items)[i];
            if (open.contains(source.idOf(item))) openItem(branch, i, open, source);
        }
        branch.countRows();
    }
    void openItem(Branch& branch, std::size_t index, const std::set<Id>& open, const Source& source) {
        auto inside = source.children((*branch.items)[index]);
        if (!inside) return;
        auto next = std::make_unique<Branch>(std::move(inside));
        fill(*next, open, source);
        branch.open[index] = std::move(next);
    }

    /// Opens what was added to the set; what was taken out is closed by `refresh`.
    void apply(const std::set<Id>& open, const Source& source, std::optional<std::size_t> hint) {
        std::set<Id> added;
        std::ranges::set_difference(open, open_, std::inserter(added, added.end()));
        if (added.empty()) return;
        if (added.size() == 1 && hint && *hint < root_.count && source.idOf(row(*hint).item) == *added.begin())
            openAt(root_, *hint, open, source);
        else
            openAll(root_, added, open, source);
    }
    void openAt(Branch& branch, std::size_t number, const std::set<Id>& open, const Source& source) {
        auto [index, inside, rest] = branch.find(number);
        if (inside && rest > 0)
            openAt(*branch.open[index], rest - 1, open, source);
        else
            openItem(branch, index, open, source);
        branch.countRows();
    }
    void openAll(Branch& branch, const std::set<Id>& added, const std::set<Id>& open, const Source& source) {
        for (auto& entry : branch.open)
            openAll(*entry.second, added, open, source);
        for (std::size_t i = 0; i < branch.items->size(); ++i)
            if (!branch.open.contains(i) && added.contains(source.idOf((*branch.items)[i])))
                openItem(branch, i, open, source);
        branch.countRows();
    }

    /// Closes what is no longer open, and lists anew what has other items inside.
    bool refresh(Branch& branch, const std::set<Id>& open, const Source& source) {
        bool isChanged = false;
        for (auto entry = branch.open.begin(); entry != branch.open.end();) {
            auto& item = (*branch.items)[entry->first];
            auto& inside = *entry->second;
            auto items = open.contains(source.idOf(item)) ? source.children(item) : nullptr;
            if (!items) {
                entry = branch.open.erase(entry);
                isChanged = true;
                continue;
            }
            if (items != inside.items) {
                inside = {.items = std::move(items)};
                fill(inside, open, source);
                isChanged = true;
            } else if (refresh(inside, open, source)) {
                isChanged = true;
            }
            ++entry;
        }
        if (isChanged) branch.countRows();
        return isChanged;
    }

    Branch root_;
    std::set<Id> open_;
};

} // namespace mac
