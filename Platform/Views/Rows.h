#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "EnvironmentKeys.h"
#include "RowSelection.h"
#include "View.h"

namespace mac {

/// How the rows of lists, tables and outlines look inside.
struct RowStyle {
    /// Free room between the edge of the area and a row's highlight, and between that and its content.
    double inset = 10, padding = 8;
    /// Free room above and below the content of rows that choose their own height.
    double vertical = 3;
    double cornerRadius = 6;
    bool operator==(const RowStyle&) const = default;
};

namespace env {
inline const EnvironmentKey<RowStyle> rowStyle{RowStyle{}};
}

/// What `RowArea` shows: rows that are built only while they can be seen. Rows are spoken of by number; `List`, `Table`
/// and `Outline` turn their ids into numbers and back.
struct Rows {
    std::size_t count = 0;
    /// Ties the state inside a row to what it shows.
    std::function<std::uint64_t(std::size_t row)> identity;
    std::function<View(std::size_t row)> content;
    /// Headers of sections can't be selected. All rows can where this is missing.
    std::function<bool(std::size_t row)> isSelectable;
    /// All rows are this high; otherwise each has its own height.
    std::optional<double> height;

    RowSelection::Mode mode = RowSelection::Mode::none;
    std::function<bool(std::size_t row)> isSelected;
    std::function<void(const RowSelection::Change&)> select;

    /// For the clicked row, or the whole selection when it is part of that; for no row outside of them.
    std::function<void(const std::vector<std::size_t>& rows, const PointerEvent&)> contextMenu;
    /// A double click.
    std::function<void(const std::vector<std::size_t>& rows)> primaryAction;
    std::function<bool(const KeyEvent&)> key;
    Role role = Role::list;
};

/// Fills the room it gets and scrolls.
View rowArea(Rows rows);

} // namespace mac
