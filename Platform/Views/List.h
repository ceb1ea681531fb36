#pragma once

#include <algorithm>

#include "Context.h"
#include "RowItems.h"

namespace mac {

/// Rows below each other, with sections if need be; any view can be a row. Only visible rows are built.
///
///     List<std::string>(session.reviewOwnerID)
///         .rows(session.reviewOwners, &ReviewOwner::id, [=](const ReviewOwner& owner) { return OwnerRow{owner}; })
///
/// Ids need `std::hash`, `==` and `<`.
template <class Id>
class List {
public:
    explicit List(RowChoice<Id> selection = {}) : choice_(std::move(selection)) {}

    /// Adds a row for each element.
    template <class Items, class IdOf, class Make>
    List rows(Items&& items, IdOf idOf, Make make) && {
        auto shared = rowItems(std::forward<Items>(items));
        parts_.push_back({.size = [shared] { return shared->size(); },
                          .id = [shared, idOf](std::size_t i) -> Id { return std::invoke(idOf, (*shared)[i]); },
                          .view = [shared, make](std::size_t i) { return View(make((*shared)[i])); }});
        return std::move(*this);
    }
    List row(Id id, View view) && {
        parts_.push_back({.id = [id](std::size_t) { return id; }, .view = [view](std::size_t) { return view; }});
        return std::move(*this);
    }
    /// A row that can't be selected, above those that follow.
    List header(View view) && {
        parts_.push_back({.view = [view](std::size_t) { return view; }});
        return std::move(*this);
    }
    List actions(RowActions<Id> actions) && {
        actions_ = std::move(actions);
        return std::move(*this);
    }

    View body(Context& context) const {
        auto parts = std::make_shared<std::vector<Part>>(parts_);
        Rows rows;
        for (auto& part : *parts) {
            part.first = rows.count;
            rows.count += part.size ? part.size() : 1;
        }
        auto partOf = [parts](std::size_t row) -> const Part& {
            return *std::prev(std::ranges::upper_bound(*parts, row, {}, &Part::first));
        };
        auto idAt = [partOf](std::size_t row) -> Id {
            auto& part = partOf(row);
            return part.id(row - part.first);
        };
        connect<Id>(rows, idAt, choice_, actions_, context.tree());
        // Headers have no id: their place among the parts is theirs.
        rows.identity = [partOf, idAt](std::size_t row) {
            auto& part = partOf(row);
            return part.id ? std::hash<Id>{}(idAt(row)) : Context::mix(part.first, 1);
        };
        rows.isSelectable = [partOf](std::size_t row) { return bool(partOf(row).id); };
        rows.isSelected = [partOf, idAt, choice = choice_](std::size_t row) {
            return partOf(row).id && choice.contains(idAt(row));
        };
        rows.content = [partOf](std::size_t row) {
            auto& part = partOf(row);
            return part.view(row - part.first);
        };
        return rowArea(std::move(rows));
    }

private:
    struct Part {
        std::size_t first = 0;
        /// A single row where this is missing.
        std::function<std::size_t()> size;
        std::function<Id(std::size_t)> id;
        std::function<View(std::size_t)> view;
    };

    RowChoice<Id> choice_;
    RowActions<Id> actions_;
    std::vector<Part> parts_;
};

} // namespace mac
