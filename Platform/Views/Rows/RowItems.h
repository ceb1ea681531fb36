#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>
#include <ranges>
#include <set>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include <Tasks/Derived.h>

#include "Menu.h"
#include "Rows.h"
#include "State.h"

namespace mac {

/// The elements that rows show, in the hands of a list that asks for them while it is scrolled. Those of a session are
/// not copied; they must outlive the list, as observed values do.
template <class T>
std::shared_ptr<const std::vector<T>> rowItems(const Observed<std::vector<T>>& items) {
    return {std::shared_ptr<void>(), &items.get()};
}
template <class T>
std::shared_ptr<const std::vector<T>> rowItems(const Observed<std::shared_ptr<const std::vector<T>>>& items) {
    return items.get();
}
template <class T>
std::shared_ptr<const std::vector<T>> rowItems(std::shared_ptr<const std::vector<T>> items) {
    return items;
}
template <class T>
std::shared_ptr<const std::vector<T>> rowItems(std::vector<T> items) {
    return std::make_shared<const std::vector<T>>(std::move(items));
}

template <class T>
std::shared_ptr<const std::vector<T>> rowItems(const Derived<std::vector<T>>& items) {
    return {std::shared_ptr<void>(), &items.get()};
}
template <class T>
std::shared_ptr<const std::vector<T>> rowItems(const Derived<std::shared_ptr<const std::vector<T>>>& items) {
    return items.get();
}

template <class Items>
using RowItem = std::remove_cvref_t<decltype(rowItems(std::declval<Items>())->front())>;

/// Which rows are selected, as ids: a set, or at the most one. It keeps ids whose rows are filtered away.
template <class Id>
class RowChoice {
public:
    /// Nothing can be selected.
    RowChoice() = default;
    RowChoice(Observed<std::set<Id>>& ids) :
        RowChoice([&ids]() -> const std::set<Id>& { return ids.get(); },
                  [&ids](std::set<Id> now) { ids = std::move(now); }) {}
    RowChoice(State<std::set<Id>> ids) :
        RowChoice([ids]() -> const std::set<Id>& { return ids.get(); },
                  [ids](std::set<Id> now) { ids.set(std::move(now)); }) {}
    RowChoice(Binding<std::optional<Id>> id) :
        mode_(RowSelection::Mode::single),
        contains_([id](const Id& other) { return id.get() == other; }),
        read_([id] {
            auto one = id.get();
            return one ? std::set<Id>{*one} : std::set<Id>{};
        }),
        only_([id] { return id.get(); }),
        write_([id](const std::set<Id>& now) { id.set(now.empty() ? std::nullopt : std::optional(*now.begin())); }) {}
    RowChoice(Observed<std::optional<Id>>& id) : RowChoice(Binding<std::optional<Id>>(id)) {}
    RowChoice(State<std::optional<Id>> id) : RowChoice(Binding<std::optional<Id>>(id)) {}
    /// Always one row: what leaves none selected is ignored.
    RowChoice(Binding<Id> id) :
        mode_(RowSelection::Mode::single),
        contains_([id](const Id& other) { return id.get() == other; }),
        read_([id] { return std::set<Id>{id.get()}; }),
        only_([id] { return std::optional(id.get()); }),
        write_([id](const std::set<Id>& now) {
            if (!now.empty()) id.set(*now.begin());
        }) {}
    RowChoice(Observed<Id>& id) : RowChoice(Binding<Id>(id)) {}

    RowSelection::Mode mode() const { return mode_; }
    bool contains(const Id& id) const { return contains_ && contains_(id); }
    std::set<Id> ids() const { return read_ ? read_() : std::set<Id>(); }
    /// The selected row, if it is only one.
    std::optional<Id> only() const { return only_ ? only_() : std::nullopt; }

    template <class IdAt>
    void apply(const RowSelection::Change& change, IdAt idAt) const {
        // All rows at once are many: a set takes sorted ids much faster.
        std::vector<Id> selected;
        selected.reserve(change.selected.size());
        for (auto row : change.selected)
            selected.push_back(idAt(row));
        std::ranges::sort(selected);
        std::set<Id> next(std::make_move_iterator(selected.begin()), std::make_move_iterator(selected.end()));
        if (change.keepsOthers) next.merge(read_());
        for (auto row : change.deselected)
            next.erase(idAt(row));
        write_(std::move(next));
    }

private:
    template <class Read>
    RowChoice(Read read, std::function<void(std::set<Id>)> write) :
        mode_(RowSelection::Mode::multiple),
        contains_([read](const Id& id) { return read().contains(id); }),
        read_(read),
        only_([read] {
            const std::set<Id>& ids = read();
            return ids.size() == 1 ? std::optional(*ids.begin()) : std::nullopt;
        }),
        write_(std::move(write)) {}

    RowSelection::Mode mode_ = RowSelection::Mode::none;
    std::function<bool(const Id&)> contains_;
    std::function<std::set<Id>()> read_;
    std::function<std::optional<Id>()> only_;
    std::function<void(std::set<Id>)> write_;
};

/// What can be done with rows. The ids are those of the clicked row, or the whole selection when it is part of that.
template <class Id>
struct RowActions {
    /// Gets no ids when it is opened beside the rows.
    std::function<std::vector<MenuItem>(const std::set<Id>&)> contextMenu;
    /// A double click; Return with selected rows, unless a default button takes it.
    std::function<void(const std::set<Id>&)> primary;
    /// Space: gets the selected rows, also when there are none.
    std::function<void(const std::set<Id>&)> preview;
    /// Other keys while the rows have the keyboard; answers whether it used them.
    std::function<bool(const KeyEvent&)> key;
};

} // namespace mac
