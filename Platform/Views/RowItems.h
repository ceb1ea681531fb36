#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <ranges>
#include <set>
#include <type_traits>
#include <unordered_map>
#include <vector>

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

template <class Items>
using RowItem = std::remove_cvref_t<decltype(rowItems(std::declval<Items>())->front())>;

/// Which rows are selected, as ids: a set, or at the most one. It keeps ids whose rows are filtered away.
template <class Id>
class RowChoice {
public:
    /// Nothing can be selected.
    RowChoice() = default;
    RowChoice(Observed<std::set<Id>>& ids) :
        RowChoice([&ids](const Id& id) { return ids->contains(id); }, [&ids] { return ids.get(); },
                  [&ids](std::set<Id> now) { ids = std::move(now); }) {}
    RowChoice(State<std::set<Id>> ids) :
        RowChoice([ids](const Id& id) { return ids->contains(id); }, [ids] { return ids.get(); },
                  [ids](std::set<Id> now) { ids.set(std::move(now)); }) {}
    RowChoice(Binding<std::optional<Id>> id) :
        mode_(RowSelection::Mode::single),
        contains_([id](const Id& other) { return id.get() == other; }),
        read_([id] {
            auto one = id.get();
            return one ? std::set<Id>{*one} : std::set<Id>{};
        }),
        write_([id](const std::set<Id>& now) { id.set(now.empty() ? std::nullopt : std::optional(*now.begin())); }) {}
    RowChoice(Observed<std::optional<Id>>& id) : RowChoice(Binding<std::optional<Id>>(id)) {}
    RowChoice(State<std::optional<Id>> id) : RowChoice(Binding<std::optional<Id>>(id)) {}
    /// Always one row: what leaves none selected is ignored.
    RowChoice(Binding<Id> id) :
        mode_(RowSelection::Mode::single),
        contains_([id](const Id& other) { return id.get() == other; }),
        read_([id] { return std::set<Id>{id.get()}; }),
        write_([id](const std::set<Id>& now) {
            if (!now.empty()) id.set(*now.begin());
        }) {}
    RowChoice(Observed<Id>& id) : RowChoice(Binding<Id>(id)) {}

    RowSelection::Mode mode() const { return mode_; }
    bool contains(const Id& id) const { return contains_ && contains_(id); }

    template <class IdAt>
    void apply(const RowSelection::Change& change, IdAt idAt) const {
        auto next = change.keepsOthers ? read_() : std::set<Id>();
        for (auto row : change.selected)
            next.insert(idAt(row));
        for (auto row : change.deselected)
            next.erase(idAt(row));
        write_(std::move(next));
    }

private:
    RowChoice(std::function<bool(const Id&)> contains, std::function<std::set<Id>()> read,
              std::function<void(std::set<Id>)> write) :
        mode_(RowSelection::Mode::multiple),
        contains_(std::move(contains)),
        read_(std::move(read)),
        write_(std::move(write)) {}

    RowSelection::Mode mode_ = RowSelection::Mode::none;
    std::function<bool(const Id&)> contains_;
    std::function<std::set<Id>()> read_;
    std::function<void(std::set<Id>)> write_;
};

/// What can be done with rows. The ids are those of the clicked row, or the whole selection when it is part of that.
template <class Id>
struct RowActions {
    /// Gets no ids when it is opened beside the rows.
    std::function<std::vector<MenuItem>(const std::set<Id>&)> contextMenu;
    /// A double click.
    std::function<void(const std::set<Id>&)> primary;
    /// Keys while the rows have the keyboard; answers whether it used them.
    std::function<bool(const KeyEvent&)> key;
};

/// Ties rows that are spoken of by number to their ids.
template <class Id>
void connect(Rows& rows, std::function<Id(std::size_t)> idAt, const RowChoice<Id>& choice,
             const RowActions<Id>& actions, ViewTree& tree) {
    auto idsOf = [idAt](const std::vector<std::size_t>& numbers) {
        std::set<Id> ids;
        for (auto row : numbers)
            ids.insert(idAt(row));
        return ids;
    };
    rows.identity = [idAt](std::size_t row) { return std::hash<Id>{}(idAt(row)); };
    rows.mode = choice.mode();
    rows.isSelected = [idAt, choice](std::size_t row) { return choice.contains(idAt(row)); };
    rows.select = [idAt, choice](const RowSelection::Change& change) { choice.apply(change, idAt); };
    rows.key = actions.key;
    if (actions.primary)
        rows.primaryAction = [idsOf, act = actions.primary](const auto& numbers) { act(idsOf(numbers)); };
    if (actions.contextMenu)
        rows.contextMenu = [idsOf, make = actions.contextMenu, tree = &tree](const auto& numbers, const auto& event) {
            showMenu(*tree, make(idsOf(numbers)), event.windowLocation);
        };
}

} // namespace mac
