/*
 * Joins a strip of rows with two scroll bars and connects them to the pointer and the keyboard.
 * Each redraw makes a new element and a new control, while the scroll position, the pointer and
 * focus targets and the slot that holds the control are remembered. Handlers capture the slot, not
 * the control, so an event after a redraw reaches the current rows. Scrolling is connected even
 * while the area is disabled; presses, menus and keys are not.
 */
#include "Canvas.h"
#include "Describe.h"
#include "LayOutAgain.h"
#include "RowControl.h"
#include "ViewTree.h"

namespace mac {
namespace {

struct RowArea : Element {
    std::shared_ptr<PointerTarget> pointer;
    std::shared_ptr<FocusTarget> focus;
    Accessibility words;
    std::function<std::optional<Rect>()> partWithMenu;
    const ViewTree& tree;
    RowStyle style;
    Color ring;

    RowArea(std::vector<std::unique_ptr<Element>> parts, const Context& context) :
        Element(std::move(parts)), tree(context.tree()), style(context[env::rowStyle]), ring(context[env::focusRing]) {}

    std::shared_ptr<PointerTarget> pointerTarget() const override { return pointer; }
    std::shared_ptr<FocusTarget> focusTarget() const override { return focus; }
    const Accessibility* accessibility() const override { return &words; }
    // The empty room around the rows counts too, not just the rows themselves.
    bool isHit(Point point) const override { return bounds().contains(point); }

    Size sizeThatFits(const Proposal& proposal) override {
        constexpr Size ideal{240, 200};
        // A missing or infinite offer can't be filled, so the ideal length stands in: 300 by
        // infinity gives 300 by 200.
        auto fill = [](std::optional<double> offered, double otherwise) {
            return offered && *offered != infinity ? *offered : otherwise;
        };
        return {fill(proposal.width, ideal.width), fill(proposal.height, ideal.height)};
    }

    /// With the keyboard's ring inside the selected row, or else inside the edge. A row that isn't selected gets one
    /// while its menu is open.
    void paint(Canvas& canvas) const override {
        // The children come first, so that the rings lie on top of the rows.
        paintChildren(canvas);
        if (tree.showsKeyboard(*focus)) paintRing(canvas, focus->part ? focus->part() : std::nullopt);
        if (const auto row = partWithMenu()) paintRing(canvas, row);
    }

    void paintRing(Canvas& canvas, const std::optional<Rect>& row) const {
        constexpr double width = 2;
        // A row 300 wide with an inset of 10 gets a ring from 10 to 290, whatever its own x is.
        const Rect area = row ? Rect{style.inset, row->y, row->width - 2 * style.inset, row->height} : bounds();
        // Moved in by half the line's width, so that a stroke centred on the path stays inside the
        // area.
        canvas.stroke(ShapePath::roundedRect(area.inset(width / 2), style.cornerRadius), ring, {.width = width});
    }
};

/// Held while it acts: what a row does may open a panel and wait for it, and the rows get a new one meanwhile.
std::shared_ptr<RowControl> held(const std::shared_ptr<std::shared_ptr<RowControl>>& control) { return *control; }

void answerPointer(PointerTarget& pointer, const std::shared_ptr<std::shared_ptr<RowControl>>& control,
                   const std::shared_ptr<FocusTarget>& focus, ViewTree& tree) {
    pointer.press = [control, focus, &tree](const PointerEvent& event) {
        tree.focus(focus);
        // The copy that `held` returns lives until this statement ends, so a redraw during the
        // press can replace the control without destroying the one at work.
        held(control)->press(event);
    };
    pointer.contextMenu = [control](const PointerEvent& event) { return (*control)->openMenu(event); };
}

} // namespace

View rowArea(Rows rows) {
    return describe([rows = std::move(rows)](Context& context) {
        auto memory = context.remember<RowMemory>();
        // Has to happen before the control, the strip and the scroll bars are made, since they get
        // their scroll state through `memory`.
        if (rows.scrolled) memory->scrolling = rows.scrolled;
        auto again = layOutAgain(context);
        // What was pressed before a redraw speaks to the rows after it.
        auto control = context.remember<std::shared_ptr<RowControl>>();
        // Read before the slot is filled: it is empty only the first time, and just then may the
        // rows take over the keyboard below.
        const bool isNew = !*control;
        *control = std::make_shared<RowControl>(rows, memory, again);

        auto pointer = context.remember<PointerTarget>();
        auto focus = context.remember<FocusTarget>();
        auto strip = std::make_unique<RowStrip>(rows, context, memory, focus);
        strip->select = [control](std::size_t row) { (*control)->selectOnly(row); };
        std::vector<std::unique_ptr<Element>> parts;
        parts.push_back(std::move(strip));
        parts.push_back(scrollBar(context, memory->scrolling, Axis::vertical, again));
        parts.push_back(scrollBar(context, memory->scrolling, Axis::horizontal, again));

        *pointer = {};
        pointer->scroll = [memory, again](Point delta) {
            bool hasMoved = memory->scrolling->moveBy(delta);
            if (hasMoved) again();
            return hasMoved;
        };
        *focus = {.isEnabled = context[env::isEnabled], .takesFocus = false};
        // While disabled, the targets keep the blank handlers they were just reset to, so those of
        // an earlier, enabled redraw don't linger.
        if (focus->isEnabled) {
            answerPointer(*pointer, control, focus, context.tree());
            focus->takesFocus = rows.mode != RowSelection::Mode::none || rows.key;
            focus->part = [control] { return (*control)->selectedPart(); };
            focus->key = [control](const KeyEvent& event) { return held(control)->key(event); };
            if (rows.primaryAction) focus->confirm = [control] { held(control)->confirm(); };
        }
        // Rows that take the place of what has the keyboard get it: search results give way to the list, for one.
        if (isNew && focus->takesFocus && context.tree().focusedTarget())
            context.tree().react([&tree = context.tree(), focus] {
                // Checked again when the reaction runs: if the earlier holder still has the
                // keyboard, or another view got it, the rows leave it there.
                if (!tree.focusedTarget()) tree.focus(focus);
            });
        auto area = std::make_unique<RowArea>(std::move(parts), context);
        area->pointer = pointer;
        area->focus = focus;
        // `paint` calls this and dereferences `focus` without a check, so both must be set before
        // the element is returned.
        area->partWithMenu = [control] { return (*control)->partWithMenu(); };
        area->words = {.role = rows.role, .isContainer = true};
        if (!rows.label.empty()) area->words.label = rows.label;
        return area;
    });
}

} // namespace mac
