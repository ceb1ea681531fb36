#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <string>
#include <vector>

#include "Context.h"
#include "RowItems.h"

namespace mac {

/// What typed letters look for: an element that is a text, or the `name` of one. Nothing for others.
struct RowName {
    template <class T>
    std::string operator()(const T& item) const {
        if constexpr (std::convertible_to<const T&, std::string>)
            return item;
        else if constexpr (requires {
                               { item.name() } -> std::convertible_to<std::string>;
                           })
            return item.name();
        else if constexpr (requires {
                               { item.name } -> std::convertible_to<std::string>;
                           })
            return item.name;
        else
            return {};
    }
};

/// What a row is known by, without a copy of its id.
template <class Id, class IdOf, class T>
std::uint64_t rowIdentity(const IdOf& idOf, const T& item) {
    return std::hash<Id>{}(std::invoke(idOf, item));
}

/// Rows of one kind. Those without an id are headers, which can't be selected.
template <class Id>
struct RowPart {
    /// Asked for at each redraw; a single row where this is missing.
    std::function<std::size_t()> size;
    std::function<Id(std::size_t)> id;
    std::function<std::uint64_t(std::size_t)> identity;
    std::function<View(std::size_t)> view;
    std::function<std::string(std::size_t)> name;
    /// The number of its first row among those of all parts. Found out by `rowsOf`.
    std::size_t first = 0;
};

/// The rows of all parts below each other, tied to their ids.
template <class Id>
Rows rowsOf(std::vector<RowPart<Id>> given, const RowChoice<Id>& choice, const RowActions<Id>& actions,
            RowScrolling scrolling, ViewTree& tree) {
    Rows rows{.scrolling = std::move(scrolling)};
    for (auto& part : given) {
        part.first = rows.count;
        rows.count += part.size ? part.size() : 1;
    }
    auto parts = std::make_shared<const std::vector<RowPart<Id>>>(std::move(given));
    auto partOf = [parts](std::size_t row) -> const RowPart<Id>& {
        return *std::prev(std::ranges::upper_bound(*parts, row, {}, &RowPart<Id>::first));
    };
    auto idAt = [partOf](std::size_t row) -> Id {
        auto& part = partOf(row);
        return part.id(row - part.first);
    };
    // A header is told by its place among the parts.
    rows.identity = [parts, partOf](std::size_t row) {
        auto& part = partOf(row);
        return part.id ? part.identity(row - part.first) : Context::mix(std::uint64_t(&part - parts->data()), 1);
    };
    rows.content = [partOf](std::size_t row) {
        auto& part = partOf(row);
        return part.view(row - part.first);
    };
    rows.name = [partOf](std::size_t row) {
        auto& part = partOf(row);
        return part.name ? part.name(row - part.first) : std::string();
    };
    rows.isSelectable = [partOf](std::size_t row) { return bool(partOf(row).id); };
    rows.mode = choice.mode();
    if (auto id = choice.only()) rows.chosen = std::hash<Id>{}(*id);
    rows.isSelected = [partOf, idAt, choice](std::size_t row) { return partOf(row).id && choice.contains(idAt(row)); };
    rows.select = [idAt, choice](const RowSelection::Change& change) { choice.apply(change, idAt); };

    auto idsOf = [idAt](const std::vector<std::size_t>& numbers) {
        std::set<Id> ids;
        for (auto row : numbers)
            ids.insert(idAt(row));
        return ids;
    };
    rows.key = actions.key;
    if (actions.preview) rows.preview = [choice, show = actions.preview] { show(choice.ids()); };
    if (actions.primary)
        rows.primaryAction = [idsOf, act = actions.primary](const auto& numbers) { act(idsOf(numbers)); };
    if (actions.contextMenu)
        rows.contextMenu = [idsOf, make = actions.contextMenu, tree = &tree](const auto& numbers, const auto& event,
                                                                             auto held) {
            showMenu(*tree, make(idsOf(numbers)), event.windowLocation, std::move(held));
        };
    return rows;
}

} // namespace mac
