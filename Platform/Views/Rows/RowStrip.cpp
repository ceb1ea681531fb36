/*
 * Lays out the rows that fit the visible part, and measures them as it goes, since heights of rows
 * not yet seen are estimates. `arrange` drives it all: it brings the memory up to date with the
 * rows, repeats `layOut` until no height changes, and then settles where the keyboard goes.
 * Offset, heights and pending requests live in the `RowMemory`, which outlasts a strip and is
 * handed from one to the next.
 */
#include "RowStrip.h"

#include <algorithm>

#include "Canvas.h"
#include "ViewTree.h"

namespace mac {

RowStrip::RowStrip(Rows rows, const Context& context, std::shared_ptr<RowMemory> memory,
                   std::shared_ptr<FocusTarget> area) :
    rows_(std::move(rows)), context_(context.forLater()), memory_(std::move(memory)), area_(std::move(area)) {
    // The strip before this one may still be registered; it is asked which row has the keyboard
    // before its place is taken.
    if (memory_->strip) withKeyboard_ = memory_->strip->withKeyboard();
    memory_->strip = this;
}

RowStrip::~RowStrip() {
    // A newer strip may have registered already, and its entry must stay.
    if (memory_->strip == this) memory_->strip = nullptr;
}

void RowStrip::paint(Canvas& canvas) const {
    canvas.clipped(ShapePath::rect(bounds()), [&] { paintChildren(canvas); });
}

std::vector<RowElement*> RowStrip::shown() const {
    std::vector<RowElement*> rows;
    for (auto& child : children())
        rows.push_back(static_cast<RowElement*>(child.get()));
    return rows;
}

std::optional<RowStrip::Control> RowStrip::control() const {
    auto focused = context_.tree().focusedTarget();
    if (!focused || focused == area_) return {};
    for (auto* row : shown()) {
        auto controls = row->controls();
        if (auto found = std::ranges::find(controls, focused); found != controls.end())
            return Control{row, std::size_t(found - controls.begin()), controls.size()};
    }
    return {};
}

std::optional<RowMemory::Seen> RowStrip::withKeyboard() const {
    auto known = control();
    if (!known) return {};
    return RowMemory::Seen{.row = known->row->row(), .identity = known->row->key()};
}

void RowStrip::bringIntoView(const Rect& area) {
    auto& scrolling = *memory_->scrolling;
    Point to = scrolling.offset;
    auto move = [](double& offset, double start, double end, double room) {
        if (end > room) offset += end - room;
        // Takes back what the line above added, so the start wins where both ends don't fit. With
        // a room of 300, an area from 50 to 450 first adds 150, then 50 - 150, which leaves 50 and
        // puts its start at the edge.
        if (start < 0 || end - start > room) offset += start - std::max(0.0, end - room);
    };
    // All of the row, where it fits.
    double top = area.y, bottom = area.bottom();
    for (auto* row : shown())
        if (row->frame().y <= top && row->frame().bottom() >= bottom) {
            top = row->frame().y;
            bottom = row->frame().bottom();
        }
    move(to.x, area.x, area.right(), bounds().width);
    move(to.y, top, bottom, bounds().height);
    scrolling.moveTo(to);
}

/// What a new description asks for.
void RowStrip::takeOver() {
    auto& memory = *memory_;
    // Without a remembered number these rows come up for the first time: the saved place is read
    // now and not again, and nothing is centered.
    const bool isFirst = !memory.centersWhen;
    const bool centers = !isFirst && *memory.centersWhen != rows_.scrolling.centersWhen;
    memory.centersWhen = rows_.scrolling.centersWhen;
    if (isFirst && rows_.scrolling.place) memory.scrolling->offset = rows_.scrolling.place->get();
    if (memory.chosen == rows_.chosen && !centers) return;

    memory.chosen = rows_.chosen;
    if (!rows_.chosen) return;
    auto row = RowMemory::find(rows_, *rows_.chosen, memory.selection.current().value_or(0));
    if (!row) {
        // It may come with later rows.
        memory.chosen = {};
        return;
    }
    memory.target = {*row, centers};
    memory.selection.moved(row, row);
    memory.anchor = memory.current = rows_.chosen;
}

std::unique_ptr<Element> RowStrip::build(std::size_t row) {
    const auto identity = rows_.identity(row);
    Context place = context_.identifiedBy(identity);
    auto element = std::make_unique<RowElement>(place.build(rows_.content(row)), row, identity,
                                                rows_.isSelected && rows_.isSelected(row), context_[env::rowStyle]);
    element->setIdentity(place.identity());
    if (rows_.mode != RowSelection::Mode::none && isSelectable(rows_, row))
        element->select = [select = select, row] { select(row); };
    return element;
}

std::unique_ptr<Element> RowStrip::take(std::size_t row, Elements& before) {
    // Elements already taken leave a null behind, which the search has to skip.
    auto known = std::ranges::find_if(before, [&](auto& e) { return e && static_cast<RowElement&>(*e).row() == row; });
    return known != before.end() ? std::move(*known) : build(row);
}

/// Answers whether heights turned out to be different, so that other rows may be visible.
bool RowStrip::layOut(Size size, Elements& before, Elements& now) {
    auto& heights = memory_->heights;
    auto& offset = memory_->scrolling->offset;
    const double width = memory_->scrolling->content.width;
    memory_->seen.clear();
    if (rows_.count == 0) return false;
    bool isChanged = false;
    // Starts at the row under the upper edge, which may begin above it, so the first `y` can be
    // negative.
    auto row = heights.rowAt(offset.y);
    for (double y = heights.top(row) - offset.y; row < rows_.count && y < size.height; ++row) {
        now.push_back(take(row, before));
        const double height = rows_.height.value_or(now.back()->measure({width, std::nullopt}).height);
        if (const double change = height - heights.height(row); change != 0) {
            heights.setHeight(row, height);
            isChanged = true;
            // What lies below a row that begins above the visible part doesn't move.
            if (y < 0) {
                // A row at -10, estimated at 24 and measured at 30, goes to -16: its lower edge
                // stays at 14, and the offset grows by 6 to match.
                y -= change;
                offset.y += change;
            }
        }
        now.back()->place({-offset.x, y, width, height});
        memory_->seen.push_back({row, rows_.identity(row), y, height});
        y += height;
    }
    return isChanged;
}

/// Keys must go on working while the control that gets them is scrolled away.
void RowStrip::keepRowWithKeyboard(Elements& before, Elements& now) {
    if (!withKeyboard_) return;
    auto row = RowMemory::find(rows_, withKeyboard_->identity, withKeyboard_->row);
    if (!row) {
        withKeyboard_ = {};
        context_.tree().react([tree = &context_.tree(), area = area_] { tree->focus(area); });
        return;
    }
    withKeyboard_->row = *row;
    auto isIt = [&](auto& element) { return static_cast<RowElement&>(*element).row() == *row; };
    if (std::ranges::any_of(now, isIt)) return;
    // Taken from the old elements if it was there, so that the control with the keyboard lives on.
    // It is placed where it belongs, outside the visible part, and isn't noted in `seen`.
    auto element = take(*row, before);
    const double width = memory_->scrolling->content.width;
    const double height = rows_.height.value_or(element->measure({width, std::nullopt}).height);
    auto& offset = memory_->scrolling->offset;
    element->place({-offset.x, memory_->heights.top(*row) - offset.y, width, height});
    // Keeps the children in order from top to bottom, as `shown` promises.
    const bool isAbove = now.empty() || *row < static_cast<RowElement&>(*now.front()).row();
    now.insert(isAbove ? now.begin() : now.end(), std::move(element));
}

std::vector<std::shared_ptr<FocusTarget>> RowStrip::controlsOf(std::size_t row) {
    for (auto* known : shown())
        if (known->row() == row) return known->controls();
    auto unseen = build(row);
    auto controls = static_cast<RowElement&>(*unseen).controls();
    // It finds its memory again when it is shown.
    context_.tree().retire(std::move(unseen));
    return controls;
}

void RowStrip::giveKeyboard(const RowMemory::WantedControl& wanted) {
    auto& tree = context_.tree();
    const std::size_t most = wanted.searches ? 500 : 1;
    std::size_t row = wanted.row;
    for (std::size_t step = 0; row < rows_.count && step < most; ++step) {
        if (auto controls = controlsOf(row); !controls.empty()) {
            // The target of this layout is used up by now, so scrolling to the row takes another
            // one.
            memory_->target = {row};
            tree.layOutAgain();
            tree.react(
                [&tree, control = controls[std::min(wanted.number, controls.size() - 1)]] { tree.focus(control); });
            return;
        }
        // Upwards from row 0 this wraps to the largest number, which ends the loop.
        row = wanted.isUpwards ? row - 1 : row + 1;
    }
    // Nothing more to reach here.
    if (wanted.leaves)
        tree.react([&tree, isUpwards = wanted.isUpwards] { tree.focusNext(isUpwards); });
    else if (rows_.mode != RowSelection::Mode::none)
        tree.react([&tree, area = area_] { tree.focus(area); });
}

void RowStrip::letKeyboardIn() {
    const bool hasSelection = rows_.mode != RowSelection::Mode::none;
    bool hasControls = false;
    for (auto* row : shown()) {
        // With a selection, Tab gets into the current row alone; otherwise into each row shown.
        row->letTabIn(!hasSelection || row->key() == memory_->current);
        hasControls |= !hasSelection && !row->controls().empty();
    }
    // Texts alone are scrolled with the keyboard, too.
    if (!hasSelection && !rows_.key)
        area_->takesFocus = area_->isEnabled && !hasControls && memory_->scrolling->furthest().y > 0;
}

void RowStrip::arrange(Size size) {
    auto& memory = *memory_;
    auto& scrolling = *memory.scrolling;
    // A new strip has no children yet and goes on with what the constructor took from the one
    // before.
    if (!children().empty()) withKeyboard_ = withKeyboard();
    const double width = std::max(size.width, rows_.leastWidth), x = scrolling.offset.x;
    // `show` reads the visible height, so this comes before the passes.
    scrolling.visible = size;
    const bool isFirst = memory.seen.empty();
    if (std::exchange(isNew_, false)) {
        memory.keep(rows_, width);
        takeOver();
    } else if (width != memory.width) {
        // Another width may wrap content differently, so measured heights no longer hold.
        memory.keep(rows_, width);
    }

    Elements before = replaceChildren({}), now;
    // Estimated heights may hide the row that is to be shown, or the end.
    constexpr int mostPasses = 5;
    for (int pass = 0; pass < mostPasses; ++pass) {
        scrolling.content = {width, memory.heights.total()};
        if (memory.target) memory.show(*memory.target);
        scrolling.moveBy({});
        const double end = scrolling.furthest().y;
        const bool isAtEnd = end > 0 && scrolling.offset.y == end;
        // Back to the old elements, so that the next pass takes them up again instead of building
        // new ones.
        std::ranges::move(now, std::back_inserter(before));
        now.clear();
        if (!layOut(size, before, now)) break;
        // Now there are measured rows to judge by: if 1000 rows were taken to be 24 high and those
        // seen average 40, the total goes from 24000 to 40000.
        if (isFirst && pass == 0) memory.estimate(rows_);
        if (isAtEnd) scrolling.offset.y = infinity;
    }
    memory.target.reset();
    // The last pass may have changed heights after the total was taken.
    scrolling.content.height = memory.heights.total();
    keepRowWithKeyboard(before, now);
    replaceChildren(std::move(now));
    letKeyboardIn();
    // Comes after the target is reset, because `giveKeyboard` sets a new one, and after the
    // children are in place, because it looks through them. The exchange makes each request count
    // once.
    if (auto wanted = std::exchange(memory.wanted, {})) giveKeyboard(*wanted);
    // Written only when it differs, so that a layout that doesn't scroll leaves the binding alone.
    if (auto& place = rows_.scrolling.place; place && place->get() != scrolling.offset) place->set(scrolling.offset);
    // Titles above the rows follow.
    if (x != scrolling.offset.x) context_.tree().layOutAgain();
}

} // namespace mac
