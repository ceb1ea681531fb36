#pragma once

#include "RowParts.h"
#include "Stack.h"
#include "TableParts.h"

namespace mac {

/// What tables and outlines have in common. `Self` is one of them.
template <class Self, class T, class Id>
class TableRows {
public:
    /// Any view can be a cell.
    template <class Make>
    Self column(TableColumn column, Make cell) && {
        columns_.push_back(std::move(column));
        cells_.push_back([cell](const T& item) { return View(cell(item)); });
        return self();
    }
    /// What the rows are sorted by, for the titles that show and change it. The session sorts the rows.
    Self sorted(Binding<SortOrder> order) && {
        order_ = std::move(order);
        return self();
    }
    Self actions(RowActions<Id> actions) && {
        actions_ = std::move(actions);
        return self();
    }
    Self scrolling(RowScrolling scrolling) && {
        scrolling_ = std::move(scrolling);
        return self();
    }
    /// What a screen reader calls the whole table.
    Self accessibilityLabel(std::string label) && {
        label_ = std::move(label);
        return self();
    }
    /// The text that typed letters look for; the element's `name` unless set.
    template <class NameOf>
    Self named(NameOf nameOf) && {
        nameOf_ = [nameOf](const T& item) -> std::string { return std::invoke(nameOf, item); };
        return self();
    }
    /// 24 points unless set; nothing lets each row have its own height.
    Self rowHeight(std::optional<double> height) && {
        height_ = height;
        return self();
    }

protected:
    template <class IdOf>
    TableRows(IdOf idOf, RowChoice<Id> selection) :
        idOf_([idOf](const T& item) -> Id { return std::invoke(idOf, item); }),
        identityOf_([idOf](const T& item) { return rowIdentity<Id>(idOf, item); }),
        choice_(std::move(selection)) {}

    View tableOf(std::vector<RowPart<Id>> parts, const std::shared_ptr<TableWidths>& widths, Context& context,
                 RowOpening opening = {}) const {
        Rows rows = rowsOf(std::move(parts), choice_, actions_, scrolling_, context.tree());
        rows.open = std::move(opening);
        rows.height = height_;
        rows.label = label_;
        return table(widths, columns_, order_, std::move(rows));
    }

    std::function<Id(const T&)> idOf_;
    std::function<std::uint64_t(const T&)> identityOf_;
    std::function<std::string(const T&)> nameOf_ = RowName();
    RowChoice<Id> choice_;
    RowActions<Id> actions_;
    RowScrolling scrolling_;
    std::vector<TableColumn> columns_;
    std::vector<std::function<View(const T&)>> cells_;
    std::optional<Binding<SortOrder>> order_;
    std::optional<double> height_ = 24;
    std::string label_;

private:
    Self self() { return std::move(static_cast<Self&>(*this)); }
};

} // namespace mac
