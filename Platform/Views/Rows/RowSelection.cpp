/*
 * Works out what a click or key does to the selection, but leaves it to the caller to apply the
 * `Change`. Between calls it keeps just two row numbers: the anchor, where a span starts, and the
 * current row, where the next key starts. An empty optional means that nothing is to be done.
 */
#include "RowSelection.h"

#include <algorithm>

namespace mac {

RowSelection::Change RowSelection::only(std::size_t row) {
    anchor_ = current_ = row;
    return {.selected = {row}, .shown = row};
}

RowSelection::Change RowSelection::span(const Rows& rows, std::size_t to) {
    // An anchor past the end, left from rows since removed, becomes the last row; `count` must not
    // be 0. The anchor then stays: from 5, a span to 2 selects 2 to 5, and the next one to 7
    // selects 5 to 7.
    auto from = std::min(anchor_.value_or(to), rows.count - 1);
    current_ = to;
    anchor_ = from;
    Change change{.shown = to};
    for (auto row = std::min(from, to); row <= std::max(from, to); ++row)
        if (rows.isSelectable(row)) change.selected.push_back(row);
    return change;
}

std::optional<RowSelection::Change> RowSelection::click(const Rows& rows, std::size_t row, Modifiers modifiers) {
    if (rows.mode == Mode::none || !rows.isSelectable(row)) return {};
    if (modifiers.command) {
        if (rows.isSelected(row)) {
            anchor_ = current_ = row;
            return Change{.deselected = {row}, .keepsOthers = true};
        }
        auto change = only(row);
        change.keepsOthers = rows.mode == Mode::multiple;
        return change;
    }
    if (modifiers.shift && rows.mode == Mode::multiple) return span(rows, row);
    return only(row);
}

std::optional<RowSelection::Change> RowSelection::clickOutside(const Rows& rows) {
    if (rows.mode != Mode::multiple) return {};
    anchor_ = current_ = {};
    // Not the same as no change: without `keepsOthers`, an empty one deselects everything.
    return Change{};
}

// Counts only rows that can be selected: two down from 2, where 3 is a header, is 5. At the edge
// it settles for the last such row it passed, and answers nothing if there was none.
std::optional<std::size_t> RowSelection::step(const Rows& rows, std::size_t from, bool isDown,
                                              std::size_t rowsToGo) const {
    std::optional<std::size_t> reached;
    for (auto row = from; rowsToGo > 0;) {
        if (isDown ? row + 1 >= rows.count : row == 0) break;
        row = isDown ? row + 1 : row - 1;
        if (!rows.isSelectable(row)) continue;
        reached = row;
        --rowsToGo;
    }
    return reached;
}

std::optional<RowSelection::Change> RowSelection::key(const Rows& rows, const KeyChord& chord) {
    if (rows.mode == Mode::none || rows.count == 0) return {};
    if (chord == KeyChord('a', {.command = true}) && rows.mode == Mode::multiple) {
        anchor_ = 0;
        auto all = span(rows, rows.count - 1);
        all.shown = {};
        return all;
    }
    bool isDown = chord.key == Key::down || chord.key == Key::pageDown || chord.key == Key::end;
    bool isUp = chord.key == Key::up || chord.key == Key::pageUp || chord.key == Key::home;
    if ((!isDown && !isUp) || chord.modifiers.command || chord.modifiers.option || chord.modifiers.control) return {};

    std::size_t rowsToGo = 1;
    if (chord.key == Key::pageUp || chord.key == Key::pageDown) rowsToGo = std::max<std::size_t>(rows.page, 1);
    bool isToEnd = chord.key == Key::home || chord.key == Key::end;
    // More steps than there can be, so `step` runs to the edge.
    if (isToEnd) rowsToGo = rows.count;

    std::optional<std::size_t> next;
    if (current_ && *current_ < rows.count) {
        next = step(rows, *current_, isDown, rowsToGo);
    } else {
        // Nothing to start from: the first row, or with an upward key the last. Home and End know where they go.
        bool isFirst = isDown != isToEnd;
        auto edge = isFirst ? 0 : rows.count - 1;
        next = rows.isSelectable(edge) ? edge : step(rows, edge, isFirst, 1);
    }
    if (!next) return {};
    if (chord.modifiers.shift && rows.mode == Mode::multiple) return span(rows, *next);
    return only(*next);
}

} // namespace mac
