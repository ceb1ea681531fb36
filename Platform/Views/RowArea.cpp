/*
 * Builds a scrolling, selectable list that holds elements for the visible rows only. Scroll
 * position, row heights and selection live in a memory that outlasts each build, while the
 * elements and the control are made anew. Clicks and keys reach the control, which works out the
 * change of selection, reports it to the program, notes a row to show and asks for a new layout.
 * The strip's arrangement then scrolls to that row, builds what is in view and replaces estimated
 * heights with measured ones.
 */
#include <algorithm>

#include "Canvas.h"
#include "Describe.h"
#include "RowHeights.h"
#include "Rows.h"
#include "ScrollBar.h"
#include "ViewTree.h"

namespace mac {
namespace {

// Stands in for the height of rows not yet measured and of rows without content, and sets how many
// rows make a page.
constexpr double usualHeight = 24;

/// What an area keeps while it is on screen.
struct RowMemory {
    std::shared_ptr<Scrolling> scrolling = std::make_shared<Scrolling>();
    RowHeights heights;
    // The heights are valid for this width and this first row; prepareHeights() starts over when
    // either differs.
    double measuredWidth = 0;
    std::uint64_t firstIdentity = 0;
    RowSelection selection;
    // Identities of the rows that the selection knows by number, so that they can be found again
    // after the list was sorted or filtered.
    std::optional<std::uint64_t> anchor, current;
    // A row to scroll to, left by a change of selection and used up by the next arrangement.
    std::optional<std::size_t> shown;
};

struct RowElement : Element {
    std::size_t row;
    bool isSelected;
    RowStyle style;
    std::function<void()> select;
    // Filled in anew by each call of accessibility(), which is const and returns a pointer to it.
    mutable Accessibility words;

    RowElement(std::unique_ptr<Element> content, std::size_t number, bool selected, const RowStyle& look) :
        Element(std::move(content)), row(number), isSelected(selected), style(look) {}

    double margin() const { return style.inset + style.padding; }

    // Both margins come off the width before the content is measured: with an inset of 5 and a
    // padding of 5, a width of 200 leaves 180. The vertical padding is added to the height
    // afterwards.
    Size sizeThatFits(const Proposal& proposal) override {
        if (!child()) return {proposal.width.value_or(0), usualHeight};
        auto width = proposal.width.value_or(0);
        auto inner = child()->measure({std::max(0.0, width - 2 * margin()), proposal.height});
        return {width, inner.height + 2 * style.vertical};
    }
    void arrange(Size size) override {
        if (!child()) return;
        auto room = std::max(0.0, size.width - 2 * margin());
        auto inner = child()->measure({room, size.height});
        // Centred in height: content 20 high in a row of 30 starts at 5.
        child()->place({margin(), (size.height - inner.height) / 2, inner.width, inner.height});
    }
    void paint(Canvas& canvas) const override {
        // The same whether or not the window is in use.
        constexpr Color highlight{RGBA{0, 0, 0, 0.1f}, RGBA{1, 1, 1, 0.14f}};
        if (isSelected) {
            Rect area{style.inset, 0, bounds().width - 2 * style.inset, bounds().height};
            canvas.fill(ShapePath::roundedRect(area, style.cornerRadius), highlight);
        }
        paintChildren(canvas);
    }
    const Accessibility* accessibility() const override {
        // A row is read out as its texts joined by commas, so the texts "Name" and "12 KB" give
        // "Name, 12 KB". Without any text the label stays unset.
        words = {.role = Role::row, .isSelected = isSelected, .isContainer = true, .press = select};
        std::string texts;
        for (auto& node : child() ? accessibleNodes(*child()) : std::vector<AccessibleNode>())
            if (node.words.label && node.words.role == Role::text)
                texts += (texts.empty() ? "" : ", ") + *node.words.label;
        if (!texts.empty()) words.label = texts;
        return &words;
    }
};

/// The visible rows: builds those that come into view and lets go of those that leave it.
struct RowStrip : Element {
    Rows rows;
    Context context;
    std::shared_ptr<RowMemory> memory;
    std::function<void(std::size_t)> selectOnly;

    RowStrip(Rows given, Context place, std::shared_ptr<RowMemory> kept) :
        rows(std::move(given)), context(std::move(place)), memory(std::move(kept)) {}

    bool clips() const override { return true; }
    void paint(Canvas& canvas) const override {
        canvas.clipped(ShapePath::rect(bounds()), [&] { paintChildren(canvas); });
    }
    bool letsThrough(Point point) const override { return bounds().contains(point); }

    // Reuses the element this strip already has for the row, or builds one. Taking it leaves an
    // empty pointer in the old list, which is why the search tests for null.
    RowElement& element(std::size_t row, std::vector<std::unique_ptr<Element>>& shown,
                        std::vector<std::unique_ptr<Element>>& before) {
        auto known =
            std::ranges::find_if(before, [&](auto& e) { return e && static_cast<RowElement&>(*e).row == row; });
        if (known != before.end()) {
            shown.push_back(std::move(*known));
        } else {
            // The identity comes from the row itself and not from its number, which changes when
            // the list is sorted.
            Context place = context.identifiedBy(rows.identity(row));
            auto built = std::make_unique<RowElement>(place.build(rows.content(row)), row,
                                                      rows.isSelected && rows.isSelected(row), context[env::rowStyle]);
            built->setIdentity(place.identity());
            // Rows that can't be selected get no action, so accessibility has nothing to press on
            // them.
            if (rows.mode != RowSelection::Mode::none && (!rows.isSelectable || rows.isSelectable(row)))
                built->select = [select = selectOnly, row] { select(row); };
            shown.push_back(std::move(built));
        }
        return static_cast<RowElement&>(*shown.back());
    }

    // Keeps the known heights while the count, the width and the first row's identity are the
    // same. A change further down isn't noticed here; arrange() sets the heights of such rows when
    // they come into view.
    void prepareHeights(Size size) {
        auto first = rows.count ? rows.identity(0) : 0;
        if (memory->heights.count() == rows.count && memory->measuredWidth == size.width &&
            memory->firstIdentity == first)
            return;
        memory->heights.reset(rows.count, rows.height.value_or(usualHeight));
        memory->measuredWidth = size.width;
        memory->firstIdentity = first;
    }

    /// Scrolls so that a row can be seen that a key or the program chose.
    void show(std::size_t row) {
        auto& scrolling = *memory->scrolling;
        auto top = memory->heights.top(row), bottom = top + memory->heights.height(row);
        // With 100 visible and an offset of 0, a row from 120 to 144 moves the offset to 44. For a
        // row taller than the view the second move wins, so its end is shown.
        if (top < scrolling.offset.y) scrolling.moveTo({0, top});
        if (bottom > scrolling.offset.y + scrolling.visible.height)
            scrolling.moveTo({0, bottom - scrolling.visible.height});
    }

    void arrange(Size size) override {
        auto& scrolling = *memory->scrolling;
        auto& heights = memory->heights;
        // The heights come first, since the content size and the row to show are worked out from
        // them.
        prepareHeights(size);
        scrolling.visible = size;
        scrolling.content = {size.width, heights.total()};
        scrolling.moveBy({});
        // The request is taken out, so later layouts don't scroll back to the row. One beyond the
        // end of a shortened list is dropped.
        if (auto row = std::exchange(memory->shown, {}); row && *row < rows.count) show(*row);

        std::vector<std::unique_ptr<Element>> shown, before = replaceChildren({});
        if (rows.count > 0) {
            // Starts with the row at the top edge, which may be partly cut off: at an offset of 30
            // with rows of 24 that is row 1, placed at -6.
            auto row = heights.rowAt(scrolling.offset.y);
            auto y = heights.top(row) - scrolling.offset.y;
            for (; row < rows.count && y < size.height; ++row) {
                auto& next = element(row, shown, before);
                auto height = rows.height.value_or(next.measure({size.width, std::nullopt}).height);
                // Puts the real height in place of the estimate, so that the total and the places
                // of later rows follow.
                heights.setHeight(row, height);
                next.place({0, y, size.width, height});
                y += height;
            }
        }
        // Measuring may have changed the total since it was set above.
        scrolling.content.height = heights.total();
        replaceChildren(std::move(shown));
    }
};

struct RowArea : Element {
    std::shared_ptr<PointerTarget> pointer;
    std::shared_ptr<FocusTarget> focus;
    Accessibility words;

    std::shared_ptr<PointerTarget> pointerTarget() const override { return pointer; }
    std::shared_ptr<FocusTarget> focusTarget() const override { return focus; }
    const Accessibility* accessibility() const override { return &words; }
    bool isHit(Point point) const override { return bounds().contains(point); }

    explicit RowArea(std::vector<std::unique_ptr<Element>> parts) : Element(std::move(parts)) {}
    // Takes all the room offered. Where none is given or it is infinite, the ideal size is used,
    // as a list has no natural size of its own.
    Size sizeThatFits(const Proposal& proposal) override {
        constexpr Size ideal{240, 200};
        auto fill = [](std::optional<double> offered, double otherwise) {
            return offered && *offered != infinity ? *offered : otherwise;
        };
        return {fill(proposal.width, ideal.width), fill(proposal.height, ideal.height)};
    }
};

/// Turns clicks and keys into changes of the selection.
struct RowControl {
    Rows rows;
    std::shared_ptr<RowMemory> memory;
    std::function<void()> scrolled;

    // Describes the list to the selection. A missing test makes all rows selectable, and a page is
    // counted in usual heights: 240 visible points are 10 rows, whatever their real height.
    RowSelection::Rows selectable() const {
        return {.count = rows.count,
                .mode = rows.mode,
                .isSelectable = rows.isSelectable ? rows.isSelectable : [](std::size_t) { return true; },
                .isSelected = rows.isSelected,
                .page = std::size_t(memory->scrolling->visible.height / usualHeight)};
    }

    // Returns false when there is no change, which key() passes on as a key that wasn't used.
    bool apply(std::optional<RowSelection::Change> change) const {
        if (!change) return false;
        auto identity = [&](std::optional<std::size_t> row) {
            return row && *row < rows.count ? std::optional(rows.identity(*row)) : std::nullopt;
        };
        // Stored before the program hears of the change, while the row numbers still belong to
        // this list.
        memory->anchor = identity(memory->selection.anchor());
        memory->current = identity(memory->selection.current());
        memory->shown = change->shown;
        rows.select(*change);
        scrolled();
        return true;
    }

    /// Where a row is now that may have been sorted or filtered since.
    std::optional<std::size_t> placeNow(std::optional<std::size_t> before,
                                        std::optional<std::uint64_t> identity) const {
        if (!before || !identity) return {};
        // The old place is tried first; only if another row is there now is the whole list
        // searched. A row that is gone gives nothing.
        if (*before < rows.count && rows.identity(*before) == *identity) return before;
        for (std::size_t row = 0; row < rows.count; ++row)
            if (rows.identity(row) == *identity) return row;
        return {};
    }
    /// The selection as the next click or key finds it.
    RowSelection& selection() const {
        // Brings the remembered row numbers up to date first, so clicks and keys should go through
        // here rather than use the memory directly.
        auto& known = memory->selection;
        known.moved(placeNow(known.anchor(), memory->anchor), placeNow(known.current(), memory->current));
        return known;
    }

    // Adds the scroll offset to get a place in the content. Below the last row there is none:
    // three rows of 24 end at 72, so 80 counts as outside.
    std::optional<std::size_t> rowAt(Point point) const {
        auto distance = point.y + memory->scrolling->offset.y;
        if (rows.count == 0 || distance >= memory->heights.total()) return {};
        return memory->heights.rowAt(distance);
    }

    std::vector<std::size_t> selected() const {
        std::vector<std::size_t> result;
        for (std::size_t row = 0; rows.isSelected && row < rows.count; ++row)
            if (rows.isSelected(row)) result.push_back(row);
        return result;
    }
    // A row within the selection stands for all of it, any other for itself: with 2 and 4
    // selected, 4 gives both and 7 gives 7 alone. A row that can't be selected gives none.
    std::vector<std::size_t> actedOn(std::optional<std::size_t> row) const {
        if (!row || (rows.isSelectable && !rows.isSelectable(*row))) return {};
        if (rows.isSelected && rows.isSelected(*row)) return selected();
        return {*row};
    }

    void press(const PointerEvent& event) {
        auto row = rowAt(event.location);
        // The selection changes before a double click acts, because actedOn() reads it.
        apply(row ? selection().click(selectable(), *row, event.modifiers) : selection().clickOutside(selectable()));
        if (event.clicks != 2 || !rows.primaryAction) return;
        if (auto acted = actedOn(row); !acted.empty()) rows.primaryAction(acted);
    }
    bool openMenu(const PointerEvent& event) {
        if (!rows.contextMenu) return false;
        // Opens outside the rows too, then with an empty list, and leaves the selection as it is.
        rows.contextMenu(actedOn(rowAt(event.location)), event);
        return true;
    }
    bool key(const KeyEvent& event) {
        // The program's own handler goes first and can keep a key from the selection.
        if (rows.key && rows.key(event)) return true;
        return apply(selection().key(selectable(), event.chord));
    }
};

} // namespace

View rowArea(Rows rows) {
    return describe([rows = std::move(rows)](Context& context) {
        auto memory = context.remember<RowMemory>();
        // A remembered slot whose control is replaced at each build. Callbacks hold the slot, so
        // they reach the newest rows.
        auto control = context.remember<std::shared_ptr<RowControl>>();
        // Held weakly, so that callbacks don't keep the tree alive.
        auto layOutAgain = [tree = context.tree().weak_from_this()] {
            if (auto alive = tree.lock()) alive->layOutAgain();
        };
        *control = std::make_shared<RowControl>(rows, memory, layOutAgain);

        auto pointer = context.remember<PointerTarget>();
        auto focus = context.remember<FocusTarget>();
        auto strip = std::make_unique<RowStrip>(rows, context, memory);
        strip->selectOnly = [control](std::size_t row) {
            (*control)->apply((*control)->selection().click((*control)->selectable(), row, {}));
        };
        std::vector<std::unique_ptr<Element>> parts;
        parts.push_back(std::move(strip));
        parts.push_back(scrollBar(context, memory->scrolling, Axis::vertical, layOutAgain));
        auto area = std::make_unique<RowArea>(std::move(parts));

        *pointer = {};
        // Scrolling works even when the area is disabled; presses, the menu and keys are added
        // only when it is enabled. The answer is false when nothing moved, as at the end of the
        // list.
        pointer->scroll = [memory, layOutAgain](Point delta) {
            bool hasMoved = memory->scrolling->moveBy(delta);
            if (hasMoved) layOutAgain();
            return hasMoved;
        };
        if (context[env::isEnabled]) {
            pointer->press = [control, focus, tree = &context.tree()](const PointerEvent& event) {
                tree->focus(focus);
                (*control)->press(event);
            };
            pointer->contextMenu = [control](const PointerEvent& event) { return (*control)->openMenu(event); };
            focus->key = [control](const KeyEvent& event) { return (*control)->key(event); };
        }
        // A list without selection still takes the keyboard if the program handles keys itself.
        focus->takesFocus = context[env::isEnabled] && (rows.mode != RowSelection::Mode::none || rows.key);
        area->pointer = pointer;
        area->focus = focus;
        area->words = {.role = rows.role, .isContainer = true};
        return area;
    });
}

} // namespace mac
