/*
 * Describes a table by its rows, an id for each row, and columns added in a chain of calls. When
 * built, it stacks a header over a row area that asks for a row's cells by index. Header and rows
 * share one remembered TableWidths, so dragging an edge in the header moves the cells below it
 * too.
 */
#pragma once

#include "Context.h"
#include "RowItems.h"
#include "Stack.h"
#include "TableParts.h"

namespace mac {

/// Rows with columns; any view can be a cell.
///
///     Table<LargeFileRow, std::string>(session.rows, &LargeFileRow::path, session.selection)
///         .column({.title = "Name", .minWidth = 160, .idealWidth = 320, .sortKey = "name"},
///                 [](const LargeFileRow& row) { return FileNameCell{row.file}; })
///         .sorted(session.sortOrder)
///
/// The session sorts the rows when its order changed. Ids need `std::hash`, `==` and `<`.
template <class T, class Id>
class Table {
public:
    // std::invoke lets idOf be a member pointer as well as a function.
    template <class Items, class IdOf>
    Table(Items&& items, IdOf idOf, RowChoice<Id> selection = {}) :
        items_(rowItems(std::forward<Items>(items))),
        idOf_([idOf](const T& item) -> Id { return std::invoke(idOf, item); }),
        choice_(std::move(selection)) {}

    // Needs a temporary or a moved table, and hands it on by move, so a chain builds one table
    // without copying. Column and cell are pushed together: index i in columns_ and in cells_ must
    // mean the same column.
    template <class Make>
    Table column(TableColumn column, Make cell) && {
        columns_.push_back(std::move(column));
        cells_.push_back([cell](const T& item) { return View(cell(item)); });
        return std::move(*this);
    }
    Table sorted(Binding<SortOrder> order) && {
        order_ = std::move(order);
        return std::move(*this);
    }
    Table actions(RowActions<Id> actions) && {
        actions_ = std::move(actions);
        return std::move(*this);
    }
    /// 24 points unless set; nothing lets each row have its own height.
    Table rowHeight(std::optional<double> height) && {
        height_ = height;
        return std::move(*this);
    }

    View body(Context& context) const {
        auto widths = context.remember<TableWidths>();
        // Does nothing while the columns are equal to the last ones, so dragged widths survive a
        // rebuild.
        widths->setColumns(columns_);
        Rows rows{.count = items_->size(), .height = height_, .role = Role::table};
        connect<Id>(
            rows, [items = items_, idOf = idOf_](std::size_t i) { return idOf((*items)[i]); }, choice_, actions_,
            context.tree());
        // Captures copies and the shared items instead of this table, which may be gone when a row
        // is asked for. The row must be below count.
        rows.content = [items = items_, columns = columns_, cells = cells_, widths](std::size_t row) {
            std::vector<View> views;
            for (auto& cell : cells)
                views.push_back(cell((*items)[row]));
            return tableCells(widths, columns, std::move(views));
        };
        std::function<void(SortOrder)> sort;
        // Without a bound order, sort stays empty and the header shows plain titles instead of
        // buttons.
        if (order_) sort = [order = *order_](SortOrder next) { order.set(std::move(next)); };
        return VStack({.spacing = 0}, {
                                          tableHeader(widths, columns_, order_ ? order_->get() : SortOrder{}, sort),
                                          rowArea(std::move(rows)),
                                      });
    }

private:
    // Shared with the row callbacks, which keep the items alive for as long as they need them.
    std::shared_ptr<const std::vector<T>> items_;
    std::function<Id(const T&)> idOf_;
    RowChoice<Id> choice_;
    RowActions<Id> actions_;
    std::vector<TableColumn> columns_;
    std::vector<std::function<View(const T&)>> cells_;
    std::optional<Binding<SortOrder>> order_;
    std::optional<double> height_ = 24;
};

} // namespace mac
