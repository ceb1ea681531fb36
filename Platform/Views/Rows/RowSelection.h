#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <vector>

#include "Events.h"

namespace mac {

/// What clicks and keys do to the selected rows of a list. Rows are spoken of by number; the list keeps them as ids.
class RowSelection {
public:
    enum class Mode { none, single, multiple };

    struct Rows {
        std::size_t count = 0;
        Mode mode = Mode::none;
        /// Headers, for example, can't be selected.
        std::function<bool(std::size_t)> isSelectable;
        std::function<bool(std::size_t)> isSelected;
        /// How many rows a page holds.
        std::size_t page = 1;
    };

    /// A change of the selection: these rows are selected, and no others unless `keepsOthers`.
    struct Change {
        std::vector<std::size_t> selected;
        std::vector<std::size_t> deselected;
        bool keepsOthers = false;
        /// The row to scroll to.
        std::optional<std::size_t> shown;
    };

    std::optional<Change> click(const Rows& rows, std::size_t row, Modifiers modifiers);
    /// A click below the last row.
    std::optional<Change> clickOutside(const Rows& rows);
    /// Arrows, Home, End, the page keys, and Command-A.
    std::optional<Change> key(const Rows& rows, const KeyChord& chord);

    /// The row that the next key starts from.
    std::optional<std::size_t> current() const { return current_; }
    /// Rows were added, removed or sorted: where the two rows are now.
    void moved(std::optional<std::size_t> anchor, std::optional<std::size_t> current) {
        anchor_ = anchor;
        current_ = current;
    }
    std::optional<std::size_t> anchor() const { return anchor_; }

private:
    Change only(std::size_t row);
    Change span(const Rows& rows, std::size_t to);
    std::optional<std::size_t> step(const Rows& rows, std::size_t from, bool isDown, std::size_t rowsToGo) const;

    std::optional<std::size_t> anchor_, current_;
};

} // namespace mac
