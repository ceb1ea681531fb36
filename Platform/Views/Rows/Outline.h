#pragma once

#include "OutlineTree.h"
#include "TableRows.h"

namespace mac {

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
/// `children` gives the items inside one, or null for an item that can't be opened. Each redraw asks it for the visible
/// and the open items, so it answers from what it has, with the same list as long as nothing changed.
/// `TableRows.h` has what else can be set.
template <class T, class Id>
class Outline : public TableRows<Outline<T, Id>, T, Id> {
    using Base = TableRows<Outline, T, Id>;
    using Tree = OutlineTree<T, Id>;

public:
    using Items = std::shared_ptr<const std::vector<T>>;

    template <class IdOf>
    Outline(Items items, IdOf idOf, std::function<Items(const T&)> children, Binding<std::set<Id>> expanded,
            RowChoice<Id> selection = {}) :
        Base(idOf, std::move(selection)),
        items_(std::move(items)),
        children_(std::move(children)),
        expanded_(std::move(expanded)) {}

    /// The column with the triangles, by its number; the first one unless set.
    Outline opening(std::size_t column) && {
        openingColumn_ = column;
        return std::move(*this);
    }

    View body(Context& context) const {
        auto memory = context.remember<Memory>();
        memory->tree.update(items_, expanded_.get(), {this->idOf_, children_}, memory->toggled);
        auto widths = tableWidths(context, this->columns_);
        RowPart<Id> part{
            .size = [memory] { return memory->tree.count(); },
            .id = [memory, idOf = this->idOf_](std::size_t i) { return idOf(memory->tree.row(i).item); },
            .identity = [memory, identityOf =
                                     this->identityOf_](std::size_t i) { return identityOf(memory->tree.row(i).item); },
            .view = [self = *this, memory, widths](std::size_t i) { return self.rowView(i, memory, widths); },
            .name = [memory, nameOf = this->nameOf_](std::size_t i) { return nameOf(memory->tree.row(i).item); },
        };
        auto open = [self = *this, memory](const std::vector<std::size_t>& rows, bool opens) {
            return self.openRows(rows, opens, *memory);
        };
        return this->tableOf({std::move(part)}, widths, context, open);
    }

private:
    struct Memory {
        Tree tree;
        /// The row that was opened or closed last.
        std::optional<std::size_t> toggled;
    };

    View rowView(std::size_t number, const std::shared_ptr<Memory>& memory,
                 const std::shared_ptr<TableWidths>& widths) const {
        auto row = memory->tree.row(number);
        std::vector<View> views;
        for (auto& cell : this->cells_)
            views.push_back(cell(row.item));
        auto toggle = [self = *this, memory, number, id = this->idOf_(row.item), isOpen = row.isOpen] {
            memory->toggled = number;
            self.setOpen({id}, !isOpen);
        };
        auto& cell = views.at(openingColumn_);
        cell = HStack({.spacing = 4}, {OutlineTriangle{row.depth, children_(row.item) != nullptr, row.isOpen, toggle},
                                       std::move(cell)});
        return tableCells(widths, this->columns_, std::move(views));
    }

    void setOpen(const std::set<Id>& ids, bool isOpen) const {
        auto open = expanded_.get();
        for (auto& id : ids)
            if (isOpen)
                open.insert(id);
            else
                open.erase(id);
        expanded_.set(std::move(open));
    }
    std::optional<std::size_t> openRows(const std::vector<std::size_t>& rows, bool opens, Memory& memory) const {
        std::set<Id> changing;
        for (auto number : rows)
            if (auto row = memory.tree.row(number); row.isOpen != opens && (!opens || children_(row.item)))
                changing.insert(this->idOf_(row.item));
        if (changing.empty()) return opens || rows.size() != 1 ? std::nullopt : memory.tree.parent(rows.front());
        if (rows.size() == 1) memory.toggled = rows.front();
        setOpen(changing, opens);
        return {};
    }

    Items items_;
    std::function<Items(const T&)> children_;
    Binding<std::set<Id>> expanded_;
    std::size_t openingColumn_ = 0;
};

} // namespace mac
