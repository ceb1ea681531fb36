#pragma once

#include "TableRows.h"

namespace mac {

/// Rows under a title of their own.
template <class T>
struct TableSection {
    std::string title;
    std::shared_ptr<const std::vector<T>> rows;

    template <class Items>
    TableSection(std::string name, Items&& items) :
        title(std::move(name)), rows(rowItems(std::forward<Items>(items))) {}
};

/// Rows with columns; any view can be a cell.
///
///     Table<LargeFileRow, std::string>(session.rows, &LargeFileRow::path, session.selection)
///         .column({.title = "Name", .minWidth = 160, .idealWidth = 320, .sortKey = "name"},
///                 [](const LargeFileRow& row) { return FileNameCell{row.file}; })
///         .sorted(session.sortOrder)
///
/// With sections, of which those without rows aren't shown:
///
///     Table<LoginItemRow, std::string>(std::vector<TableSection<LoginItemRow>>{{"Open at Login", ofUser},
///                                                                              {"Background", others}}, …)
///
/// The session sorts the rows when its order changed. Ids need `std::hash`, `==` and `<`, and no two rows have the
/// same. `TableRows.h` has what else can be set.
template <class T, class Id>
class Table : public TableRows<Table<T, Id>, T, Id> {
    using Base = TableRows<Table, T, Id>;
    using Sections = std::vector<TableSection<T>>;

public:
    template <class Items, class IdOf>
    Table(Items&& items, IdOf idOf, RowChoice<Id> selection = {}) : Base(idOf, std::move(selection)) {
        if constexpr (std::convertible_to<Items, Sections>)
            sections_ = std::forward<Items>(items);
        else
            sections_.emplace_back("", std::forward<Items>(items));
    }

    View body(Context& context) const {
        auto widths = tableWidths(context, this->columns_);
        std::vector<RowPart<Id>> parts;
        for (auto& section : sections_) {
            if (!section.title.empty() && !section.rows->empty())
                parts.push_back({.view = [title = section.title](std::size_t) { return tableSectionTitle(title); }});
            parts.push_back({
                .size = [items = section.rows] { return items->size(); },
                .id = [items = section.rows, idOf = this->idOf_](std::size_t i) { return idOf((*items)[i]); },
                .identity = [items = section.rows,
                             identityOf = this->identityOf_](std::size_t i) { return identityOf((*items)[i]); },
                .view =
                    [items = section.rows, columns = this->columns_, cells = this->cells_, widths](std::size_t i) {
                        std::vector<View> views;
                        for (auto& cell : cells)
                            views.push_back(cell((*items)[i]));
                        return tableCells(widths, columns, std::move(views));
                    },
                .name = [items = section.rows, nameOf = this->nameOf_](std::size_t i) { return nameOf((*items)[i]); },
            });
        }
        return this->tableOf(std::move(parts), widths, context);
    }

private:
    Sections sections_;
};

} // namespace mac
