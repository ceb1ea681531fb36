#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "EnvironmentKeys.h"
#include "RowSelection.h"
#include "View.h"

namespace mac {

struct Scrolling;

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

/// The height of rows that nothing else is said of.
constexpr double usualRowHeight = 24;

/// Rows scroll by themselves to a selected row that was chosen elsewhere, and keep their place when others come and go.
/// This is for callers that want more.
struct RowScrolling {
    /// The selected row comes to the middle each time this number changes, but not when the rows come up.
    std::uint64_t centersWhen = 0;
    /// Keeps how far the rows are scrolled while they aren't on screen: read when they come up, written when they are
    /// scrolled. It needn't be observed.
    std::optional<Binding<Point>> place = std::nullopt;
};

/// Opens these rows, or closes them. Answers the row to select instead when there is nothing to open or close.
using RowOpening = std::function<std::optional<std::size_t>(const std::vector<std::size_t>& rows, bool opens)>;

/// What `RowArea` shows: rows that are built only while they can be seen. Rows are spoken of by number; `List`, `Table`
/// and `Outline` turn their ids into numbers and back.
struct Rows {
    std::size_t count = 0;
    /// Ties the state inside a row to what it shows.
    std::function<std::uint64_t(std::size_t row)> identity;
    std::function<View(std::size_t row)> content;
    /// What typed letters look for.
    std::function<std::string(std::size_t row)> name;
    /// Headers of sections can't be selected. All rows can where this is missing.
    std::function<bool(std::size_t row)> isSelectable;
    /// All rows are this high; otherwise each has its own height.
    std::optional<double> height;
    RowScrolling scrolling;
    /// Rows are at least this wide; where there is less room they scroll sideways.
    double leastWidth = 0;
    /// Shared with what scrolls sideways along with them.
    std::shared_ptr<Scrolling> scrolled;

    RowSelection::Mode mode = RowSelection::Mode::none;
    std::function<bool(std::size_t row)> isSelected;
    std::function<void(const RowSelection::Change&)> select;
    /// The identity of the selected row, if it is only one.
    std::optional<std::uint64_t> chosen;

    /// For the clicked row, or the whole selection when it is part of that; for no row outside of them. The menu holds
    /// the last argument as long as it is open.
    std::function<void(const std::vector<std::size_t>& rows, const PointerEvent&, std::shared_ptr<const void> held)>
        contextMenu;
    /// A double click, or Return.
    std::function<void(const std::vector<std::size_t>& rows)> primaryAction;
    /// Space.
    std::function<void()> preview;
    /// Right and Left.
    RowOpening open;
    std::function<bool(const KeyEvent&)> key;
    Role role = Role::list;
    /// What a screen reader calls them all.
    std::string label;
};

inline bool isSelectable(const Rows& rows, std::size_t row) { return !rows.isSelectable || rows.isSelectable(row); }

/// Fills the room it gets and scrolls.
View rowArea(Rows rows);

} // namespace mac
