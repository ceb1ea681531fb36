#pragma once

#include "Button.h"
#include "Symbol.h"
#include "Table.h"

namespace mac {

/// One visible row of an outline.
template <class T>
struct OutlineRow {
    T item;
    int depth = 0;
    bool isExpandable = false, isExpanded = false;
};

/// The triangle before an item that can be opened, indented by its depth.
struct OutlineTriangle {
    int depth;
    bool isExpandable, isExpanded;
    std::function<void()> toggle;
    View body(Context& context) const;
};

/// A table whose rows can be opened to show what is inside them. Which ones are open is kept as a set of ids.
///
///     Outline<SpaceItem, SpaceItem::Id>(listing, &SpaceItem::id, children, session.expanded, session.selection)
///         .column({.title = "Name"}, …)
///
/// `children` gives the items inside one, or null for an item that can't be opened; it is asked for every visible item,
/// so it should answer from what it has.
template <class T, class Id>
class Outline {
public:
    using Items = std::shared_ptr<const std::vector<T>>;

    template <class IdOf>
    Outline(Items items, IdOf idOf, std::function<Items(const T&)> children, Binding<std::set<Id>> expanded,
            RowChoice<Id> selection = {}) :
        items_(std::move(items)),
        idOf_([idOf](const T& item) -> Id { return std::invoke(idOf, item); }),
        children_(std::move(children)),
        expanded_(std::move(expanded)),
        choice_(std::move(selection)) {}

    template <class Make>
    Outline column(TableColumn column, Make cell) && {
        columns_.push_back(std::move(column));
        cells_.push_back([cell](const T& item) { return View(cell(item)); });
        return std::move(*this);
    }
    /// The column with the triangles, by its number; the first one unless set.
    Outline opening(std::size_t column) && {
        openingColumn_ = column;
        return std::move(*this);
    }
    Outline sorted(Binding<SortOrder> order) && {
        order_ = std::move(order);
        return std::move(*this);
    }
    Outline actions(RowActions<Id> actions) && {
        actions_ = std::move(actions);
        return std::move(*this);
    }

    View body(Context&) const {
        using Row = OutlineRow<T>;
        auto open = expanded_.get();
        std::vector<Row> rows;
        if (items_) addRows(rows, *items_, 0, open);
        auto shared = std::make_shared<const std::vector<Row>>(std::move(rows));
        auto idOf = [idOf = idOf_](const Row& row) { return idOf(row.item); };
        auto actions = actions_;
        actions.key = [=, *this](const KeyEvent& event) {
            return (actions_.key && actions_.key(event)) || openByKey(*shared, event);
        };
        auto table = Table<Row, Id>(shared, idOf, choice_).actions(std::move(actions));
        if (order_) table = std::move(table).sorted(*order_);
        for (std::size_t i = 0; i < columns_.size(); ++i)
            table = std::move(table).column(columns_[i], [=, *this](const Row& row) {
                View cell = cells_[i](row.item);
                if (i != openingColumn_) return cell;
                auto toggle = [=, *this, id = idOf_(row.item)] { setOpen(id, !row.isExpanded); };
                return View(HStack({.spacing = 4},
                                   {OutlineTriangle{row.depth, row.isExpandable, row.isExpanded, toggle}, cell}));
            });
        return table;
    }

private:
    void addRows(std::vector<OutlineRow<T>>& rows, const std::vector<T>& items, int depth,
                 const std::set<Id>& open) const {
        for (auto& item : items) {
            auto inside = children_(item);
            bool isOpen = inside && open.contains(idOf_(item));
            rows.push_back({item, depth, inside != nullptr, isOpen});
            if (isOpen) addRows(rows, *inside, depth + 1, open);
        }
    }

    void setOpen(const Id& id, bool isOpen) const {
        auto open = expanded_.get();
        if (isOpen)
            open.insert(id);
        else
            open.erase(id);
        expanded_.set(std::move(open));
    }

    /// Right opens the selected items, Left closes them.
    bool openByKey(const std::vector<OutlineRow<T>>& rows, const KeyEvent& event) const {
        bool opens = event.chord == KeyChord(Key::right), closes = event.chord == KeyChord(Key::left);
        if (!opens && !closes) return false;
        for (auto& row : rows)
            if (row.isExpandable && row.isExpanded != opens && choice_.contains(idOf_(row.item)))
                setOpen(idOf_(row.item), opens);
        return true;
    }

    Items items_;
    std::function<Id(const T&)> idOf_;
    std::function<Items(const T&)> children_;
    Binding<std::set<Id>> expanded_;
    RowChoice<Id> choice_;
    RowActions<Id> actions_;
    std::vector<TableColumn> columns_;
    std::vector<std::function<View(const T&)>> cells_;
    std::size_t openingColumn_ = 0;
    std::optional<Binding<SortOrder>> order_;
};

} // namespace mac
