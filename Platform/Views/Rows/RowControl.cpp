/*
 * Each click or key is worked out by the RowSelection in the shared RowMemory, and the resulting
 * change goes through apply(), which records it, hands it to `rows_.select` and calls `scrolled_`.
 * Row numbers can go stale between events, so selection() first finds the remembered identities
 * again. Keyboard moves to controls inside rows take another path: they leave a request in
 * `memory_->wanted` and call `scrolled_`. What has to last lives in RowMemory, not here.
 */
#include "RowControl.h"

#include <algorithm>

#include "ViewTree.h"

namespace mac {

RowSelection::Rows RowControl::selectable() const {
    return {.count = rows_.count,
            .mode = rows_.mode,
            .isSelectable = [this](std::size_t row) { return isSelectable(rows_, row); },
            .isSelected = rows_.isSelected,
            .page = memory_->seen.size()};
}

/// The selection as the next click or key finds it: rows may have been sorted or filtered since.
RowSelection& RowControl::selection() {
    auto& known = memory_->selection;
    auto placeNow = [&](std::optional<std::size_t> before, std::optional<RowMemory::Identity> identity) {
        // Gives nothing when there was no such row or its identity is gone.
        return before && identity ? RowMemory::find(rows_, *identity, *before) : std::nullopt;
    };
    // With a single row as both ends, one search does for both; a search can run through all rows.
    const bool isOne = memory_->anchor == memory_->current;
    auto current = placeNow(known.current(), memory_->current);
    known.moved(isOne ? current : placeNow(known.anchor(), memory_->anchor), current);
    return known;
}

bool RowControl::apply(std::optional<RowSelection::Change> change) {
    if (!change) return false;
    auto identity = [&](std::optional<std::size_t> row) {
        // A number past the end has no identity to ask for and is forgotten.
        return row && *row < rows_.count ? std::optional(rows_.identity(*row)) : std::nullopt;
    };
    // The click or key has already moved the selection's own numbers; their identities are what
    // lets selection() find the rows after a sort.
    memory_->anchor = identity(memory_->selection.anchor());
    memory_->current = identity(memory_->selection.current());
    if (change->shown) memory_->target = {*change->shown};
    rows_.select(*change);
    scrolled_();
    return true;
}

std::optional<std::size_t> RowControl::rowAt(Point point) const {
    auto distance = point.y + memory_->scrolling->offset.y;
    // What lies below the last row is no row: with three rows of 20, a distance of 59 gives row 2
    // and 60 gives none. The check for no rows also keeps the precondition of `heights.rowAt`.
    if (rows_.count == 0 || distance >= memory_->heights.total()) return {};
    return memory_->heights.rowAt(distance);
}

std::vector<std::size_t> RowControl::selected() {
    // A single choice is searched by identity, starting from the current row; a wrong guess costs
    // only time. A choice that is filtered away gives no rows.
    if (rows_.chosen) {
        auto row = RowMemory::find(rows_, *rows_.chosen, memory_->selection.current().value_or(0));
        return row ? std::vector{*row} : std::vector<std::size_t>();
    }
    std::vector<std::size_t> result;
    for (std::size_t row = 0; rows_.isSelected && row < rows_.count; ++row)
        if (rows_.isSelected(row)) result.push_back(row);
    return result;
}

std::vector<std::size_t> RowControl::actedOn(std::optional<std::size_t> row) {
    // With rows 2 and 5 selected, row 5 stands for both, while row 7 stands only for itself. A
    // header or no row gives nothing.
    if (!row || !isSelectable(rows_, *row)) return {};
    if (rows_.isSelected && rows_.isSelected(*row)) return selected();
    return {*row};
}

void RowControl::selectOnly(std::size_t row) { apply(selection().click(selectable(), row, {})); }

void RowControl::press(const PointerEvent& event) {
    auto row = rowAt(event.location);
    // The selection changes first, so that the double click below acts on what this click has left
    // selected.
    apply(row ? selection().click(selectable(), *row, event.modifiers) : selection().clickOutside(selectable()));
    // Exactly two: a third click in a row doesn't run the action again.
    if (event.clicks != 2 || !rows_.primaryAction) return;
    if (auto acted = actedOn(row); !acted.empty()) rows_.primaryAction(acted);
}

bool RowControl::openMenu(const PointerEvent& event) {
    if (!rows_.contextMenu) return false;
    // A menu opened by keyboard is about the selection, wherever the event is placed; without
    // selection, the place counts after all.
    const bool isForSelected = event.isByKeyboard && rows_.mode != RowSelection::Mode::none;
    const auto rows = isForSelected ? selected() : actedOn(rowAt(event.location));
    std::shared_ptr<const RowMemory::Identity> unselected;
    if (rows.size() == 1 && !(rows_.isSelected && rows_.isSelected(rows.front())))
        unselected = std::make_shared<const RowMemory::Identity>(rows_.identity(rows.front()));
    // Only a weak reference stays here, so the mark ends when the menu lets go of the identity. It
    // has to be taken before the move below empties the pointer.
    memory_->withMenu = unselected;
    rows_.contextMenu(rows, event, std::move(unselected));
    return true;
}

Rect RowControl::visiblePart(const RowMemory::Seen& row) const {
    const auto& visible = memory_->scrolling->visible;
    // Cuts off what is scrolled out: a row at -10 with height 30 gives a part from 0 to 20.
    const double top = std::max(row.top, 0.0), bottom = std::min(row.top + row.height, visible.height);
    return {0, top, visible.width, bottom - top};
}

std::optional<Rect> RowControl::partWithMenu() const {
    const auto identity = memory_->withMenu.lock();
    if (!identity) return {};
    const auto row = std::ranges::find(memory_->seen, *identity, &RowMemory::Seen::identity);
    return row == memory_->seen.end() ? std::nullopt : std::optional(visiblePart(*row));
}

std::optional<Rect> RowControl::selectedPart() const {
    const RowMemory::Seen* part = nullptr;
    // The first selected row in view is taken, until the current one, if it is selected and in
    // view, replaces it.
    for (auto& row : memory_->seen)
        if (rows_.isSelected && rows_.isSelected(row.row) && (!part || row.identity == memory_->current)) part = &row;
    return part ? std::optional(visiblePart(*part)) : std::nullopt;
}

void RowControl::confirm() {
    if (!rows_.primaryAction) return;
    if (auto acted = selected(); !acted.empty()) rows_.primaryAction(acted);
}

bool RowControl::type(const KeyEvent& event) {
    if (!rows_.name) return false;
    auto row = memory_->letters.type(event.text,
                                     {rows_.count, rows_.name, [&](std::size_t i) { return isSelectable(rows_, i); }},
                                     selection().current());
    if (row && rows_.mode != RowSelection::Mode::none) selectOnly(*row);
    // Without selection, nothing else would set the target, and typing is to bring the row into
    // view there too. The letter counts as used even when no row matches.
    if (row) memory_->target = {*row};
    scrolled_();
    return true;
}

bool RowControl::open(bool opens) {
    if (auto next = rows_.open(selected(), opens)) selectOnly(*next);
    return true;
}

bool RowControl::key(const KeyEvent& event) {
    // The order decides who gets a key: a focused control inside a row, then the handler given
    // with the rows, and only then the keys built in here.
    if (auto control = memory_->strip ? memory_->strip->control() : std::nullopt) return keyInRow(*control, event);
    if (rows_.key && rows_.key(event)) return true;
    if (rows_.preview && event.chord.key == Key::space) {
        rows_.preview();
        return true;
    }
    if (rows_.open && event.chord == KeyChord(Key::right)) return open(true);
    if (rows_.open && event.chord == KeyChord(Key::left)) return open(false);
    if (TypedLetters::isLetter(event)) return type(event);
    // Rows with a selection end here, so Tab and scrolling by keys below are only for rows without
    // one.
    if (rows_.mode != RowSelection::Mode::none) return apply(selection().key(selectable(), event.chord));
    if (event.chord.key == Key::tab) return tabIn(event.chord.modifiers.shift);
    auto by = scrollStep(event.chord.key, memory_->scrolling->visible.height);
    if (!by || !memory_->scrolling->moveBy({0, *by})) return false;
    scrolled_();
    return true;
}

/// A control inside a row has the keyboard. Arrows take it to the same control in other rows.
bool RowControl::keyInRow(const RowStrip::Control& control, const KeyEvent& event) {
    const auto& chord = event.chord;
    // These two are left to the control itself, to press it for example.
    if (chord.key == Key::space || chord.key == Key::returnKey) return false;
    if (rows_.mode == RowSelection::Mode::none)
        return chord.key == Key::tab ? tabOut(control, chord.modifiers.shift) : goOn(control, chord);
    if (chord.key == Key::tab) return false;
    if (rows_.key && rows_.key(event)) return true;
    auto change = selection().key(selectable(), chord);
    if (!change) return false;
    // Has to be set before apply(), which calls `scrolled_`. The keyboard then goes to the control
    // with the same number in the new row.
    if (change->shown) memory_->wanted = {.row = *change->shown, .number = control.number};
    return apply(std::move(change));
}

/// A click gave the keyboard to the rows themselves: Tab goes on to their controls.
bool RowControl::tabIn(bool isUpwards) {
    if (memory_->seen.empty()) return false;
    // Going up starts at the last control of the last row in view; the largest number stands for
    // the last one.
    memory_->wanted = {.row = isUpwards ? memory_->seen.back().row : memory_->seen.front().row,
                       .number = isUpwards ? std::size_t(-1) : 0,
                       .searches = true,
                       .isUpwards = isUpwards,
                       .leaves = true};
    scrolled_();
    return true;
}

/// Tab goes on to rows that can't be seen yet.
bool RowControl::tabOut(const RowStrip::Control& control, bool isUpwards) {
    // Within a row, Tab is left to the usual order; only its outermost control in that direction
    // leads on.
    if (control.number != (isUpwards ? 0 : control.count - 1)) return false;
    std::size_t next = control.row->row();
    for (auto* row : memory_->strip->shown()) {
        if (isUpwards ? row->row() >= control.row->row() : row->row() <= control.row->row()) continue;
        // A row already shown has a control, which the usual order reaches by itself.
        if (!row->controls().empty()) return false;
        next = isUpwards ? std::min(next, row->row()) : std::max(next, row->row());
    }
    // From row 7, with rows 8 and 9 shown but without controls, `next` is 9 and the search goes on
    // at row 10. At either end of the rows there is nothing to go on to.
    if (isUpwards ? next == 0 : next + 1 >= rows_.count) return false;
    memory_->wanted = {.row = isUpwards ? next - 1 : next + 1,
                       .number = isUpwards ? std::size_t(-1) : 0,
                       .searches = true,
                       .isUpwards = isUpwards,
                       .leaves = true};
    scrolled_();
    return true;
}

bool RowControl::goOn(const RowStrip::Control& control, const KeyChord& chord) {
    // A throwaway selection works out where the key leads; its change is never applied, so nothing
    // gets selected. Headers count as well, since they may hold controls.
    RowSelection from;
    from.moved(control.row->row(), control.row->row());
    auto rows = selectable();
    rows.mode = RowSelection::Mode::single;
    rows.isSelectable = [](std::size_t) { return true; };
    auto change = from.key(rows, chord);
    if (!change || !change->shown) return false;
    // End lands on the last row, so the search for a control must run upwards from there; from
    // Home it runs down.
    const bool isUpwards = chord.key == Key::up || chord.key == Key::pageUp || chord.key == Key::end;
    memory_->wanted = {.row = *change->shown, .number = control.number, .searches = true, .isUpwards = isUpwards};
    scrolled_();
    return true;
}

} // namespace mac
