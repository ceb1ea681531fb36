/*
 * Divides a length among panes, lets the user shift the borders and slides collapsed panes in and
 * out. The builder makes the panes and then the dividers, and gives the element a remembered
 * `Division` that the drag handlers share. A drag writes chosen sizes there and asks for a new
 * layout; the arrangement puts them in place of the ideal ones, divides the room and stores the
 * result, from which the next drag starts. Collapsing takes effect in the layout at once, and only
 * painting shows the way there.
 */
#include "SplitView.h"

#include <cmath>

#include "Canvas.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "LayOutAgain.h"
#include "Moving.h"
#include "WindowLayers.h"

namespace mac {
namespace {

// What the division needs to know of a pane, without its content.
struct Limits {
    double minimum, maximum;
    std::optional<double> ideal;
    bool isCollapsed;
    // If the maximum is below the minimum, the minimum wins; `std::clamp` needs its bounds in
    // order.
    double limited(double size) const { return std::clamp(size, minimum, std::max(minimum, maximum)); }
};

/// The panes' sizes along the axis: those with a size of their own keep it, the others share the rest.
std::vector<double> divide(double room, const std::vector<Limits>& panes) {
    std::vector<double> sizes;
    double rest = room;
    for (auto& pane : panes) {
        // Each pane starts from its ideal size or else its minimum, and a collapsed one takes
        // nothing. What is left may be negative, and is then taken away from the panes in the same
        // manner.
        sizes.push_back(pane.isCollapsed ? 0 : pane.limited(pane.ideal.value_or(pane.minimum)));
        rest -= sizes.back();
    }
    // With 400 for two panes of at least 100, the first of at most 150, 200 are left and each is
    // given 100. The first stops at 150, so 50 remain, and the second pass gives them to the
    // other: 150 and 250.
    auto spread = [&](auto mayChange) {
        // A pane at its limit leaves its share to the others.
        for (std::size_t pass = 0; pass < panes.size() && std::abs(rest) > 0.01; ++pass) {
            // Whether a pane can still change in the direction of the rest. The rest is copied for
            // the whole pass, so the counting and the giving judge by the same number although
            // `rest` changes meanwhile.
            auto takes = [&, all = rest](std::size_t i) {
                return mayChange(panes[i]) && panes[i].limited(sizes[i] + all) != sizes[i];
            };
            double count = 0;
            for (std::size_t i = 0; i < panes.size(); ++i)
                count += takes(i);
            double share = rest / std::max(1.0, count);
            for (std::size_t i = 0; i < panes.size(); ++i) {
                if (!takes(i)) continue;
                double size = panes[i].limited(sizes[i] + share);
                rest -= size - sizes[i];
                sizes[i] = size;
            }
        }
    };
    // Panes without an ideal size take up the difference first. The others change only if
    // something remains, as in a window too small for their ideal sizes. If even the minimums
    // don't fit, the panes run over the end and are clipped.
    spread([](const Limits& pane) { return !pane.isCollapsed && !pane.ideal; });
    spread([](const Limits& pane) { return !pane.isCollapsed; });
    return sizes;
}

/// What the user made of the sizes.
struct Division {
    // Sizes set by dragging, one for each pane; an empty one leaves the pane to its ideal size.
    std::vector<std::optional<double>> chosen;
    // The sizes from the latest arrangement, which `moveDivider` starts from.
    std::vector<double> sizes;
    double dragged = 0;
};

// The border between two panes. One that can't be moved gives no pointer target and isn't
// announced, but its line is still painted.
struct PaneDivider : Element {
    Axis axis;
    bool isVisible, canMove;
    std::shared_ptr<PointerTarget> pointer;
    Accessibility words{.role = Role::splitter};

    // Easier to catch than the thin line that it shows.
    static constexpr double reach = 4;
    bool isHit(Point at) const override { return canMove && bounds().inset(-reach).contains(at); }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return canMove ? pointer : nullptr; }
    const Accessibility* accessibility() const override { return canMove ? &words : nullptr; }
    void paint(Canvas& canvas) const override {
        constexpr Color line{RGBA{0, 0, 0, 0.1f}, RGBA{1, 1, 1, 0.12f}};
        if (isVisible) canvas.fill(ShapePath::rect(bounds()), line);
    }
};

// Expects its children, `panes` and `hidden` in matching order: with three panes, children 0 to 2
// are the panes, 3 and 4 the dividers after the first and the second.
struct SplitElement : Element {
    Axis axis;
    double thickness;
    std::vector<Limits> panes;
    std::shared_ptr<Division> division;
    /// How far each pane has slid out, for those that collapse.
    std::vector<std::shared_ptr<Moving<double>>> hidden;

    using Element::Element;

    // The panes come first, then the dividers, which are reached over their edges.
    Size sizeThatFits(const Proposal& offered) override {
        double along = thickness * double(panes.size() - 1), across = 0;
        for (std::size_t i = 0; i < panes.size(); ++i) {
            Size size = children()[i]->measure({});
            // Only here does the content's own size count, for a pane without an ideal one; the
            // arrangement starts such a pane from its minimum.
            along += panes[i].isCollapsed ? 0 : panes[i].limited(panes[i].ideal.value_or(along_(size)));
            across = std::max(across, across_(size));
        }
        bool isRow = axis == Axis::horizontal;
        return {offered.width.value_or(isRow ? along : across), offered.height.value_or(isRow ? across : along)};
    }
    void arrange(Size size) override {
        // A copy, so that the user's choices stand in for the ideal sizes without overwriting
        // them.
        std::vector<Limits> now = panes;
        // The number of panes may differ from the last build; new ones begin without a choice.
        division->chosen.resize(panes.size());
        for (std::size_t i = 0; i < panes.size(); ++i)
            if (division->chosen[i]) now[i].ideal = division->chosen[i];
        division->sizes = divide(along_(size) - thickness * double(panes.size() - 1), now);
        double at = 0;
        for (std::size_t i = 0; i < panes.size(); ++i) {
            double length = division->sizes[i];
            // A collapsed pane waits beside the others in its usual size.
            double kept = panes[i].isCollapsed ? panes[i].limited(now[i].ideal.value_or(panes[i].minimum)) : length;
            // A collapsed pane ends where the next one begins: the first, 200 wide, is placed from
            // -200 to 0. It adds nothing to the position of those after it.
            children()[i]->place(part(panes[i].isCollapsed ? at - kept : at, kept, size));
            at += length;
            if (i + 1 < panes.size()) children()[panes.size() + i]->place(part(at, thickness, size));
            at += thickness;
        }
    }
    void paint(Canvas& canvas) const override {
        canvas.clipped(ShapePath::rect(bounds()), [&] {
            double shift = 0;
            for (std::size_t i = 0; i < panes.size(); ++i) {
                // 0 is fully in place and 1 fully out. `target` is the end of the movement, which
                // the arrangement already follows.
                double share = hidden[i]->at(canvas), target = hidden[i]->target();
                double length = along_(children()[i]->frame().size());
                // Where it is on its way: further in or out than it was placed.
                shift += (target - share) * length;
                auto by = axis == Axis::horizontal ? Point{shift, 0} : Point{0, shift};
                // Once it is wholly out, a pane isn't drawn at all.
                if (share < 1) canvas.moved(by, [&] { children()[i]->draw(canvas); });
            }
            for (std::size_t i = panes.size(); i < children().size(); ++i)
                children()[i]->draw(canvas);
        });
    }
    bool letsThrough(Point at) const override { return bounds().contains(at); }
    bool clips() const override { return true; }

private:
    double along_(Size size) const { return axis == Axis::horizontal ? size.width : size.height; }
    double across_(Size size) const { return axis == Axis::horizontal ? size.height : size.width; }
    Rect part(double start, double length, Size size) const {
        return axis == Axis::horizontal ? Rect{start, 0, length, size.height} : Rect{0, start, size.width, length};
    }
};

// Moves the border after pane `before` and keeps the sum of both sizes. With 200 and 300, minimums
// of 100 and a pull of 250, the first would get 450; the second keeps its 100, so the first gets
// 400. The second pane's limits are applied last and so prevail.
void moveDivider(Division& division, const std::vector<Limits>& panes, std::size_t before, double by) {
    double both = division.sizes[before] + division.sizes[before + 1];
    double size = panes[before].limited(division.sizes[before] + by);
    size = both - panes[before + 1].limited(both - size);
    division.chosen[before] = size;
    // One pane goes on taking what the window gives.
    if (panes[before + 1].ideal) division.chosen[before + 1] = both - size;
}

struct Panes {
    SplitViewOptions options;
    std::vector<Pane> panes;
    View body(Context& context) const;
};

View Panes::body(Context& context) const {
    std::vector<Limits> limits;
    // The value that the animation below watches: a pane that collapses or returns slides, while
    // other changes don't start it.
    std::vector<bool> collapsed;
    for (auto& pane : panes) {
        limits.push_back({pane.minimum, pane.maximum, pane.ideal, pane.isCollapsed});
        collapsed.push_back(pane.isCollapsed);
    }
    // Read outside the animation that is added below. The panes' contents are built with this
    // transaction, so the one for collapsing goes to the sliding values and not to changes inside
    // the panes.
    auto outer = context[env::transaction];
    return describe([*this, limits, outer](Context& inner) {
               auto division = inner.remember<Division>();
               Context still = inner.with(env::transaction, outer);
               std::vector<std::unique_ptr<Element>> elements;
               for (std::size_t i = 0; i < panes.size(); ++i) {
                   // Lets the content fill its pane whatever its own size is.
                   View content = panes[i].content.frame({.maxWidth = infinity, .maxHeight = infinity});
                   auto pane = still.build(reachable(content, [isOut = panes[i].isCollapsed] { return !isOut; }), i);
                   // A pane that builds nothing still needs an element, or the indices of panes,
                   // limits and dividers would no longer match.
                   elements.push_back(pane ? std::move(pane) : std::make_unique<Element>());
               }
               for (std::size_t i = 0; i + 1 < panes.size(); ++i) {
                   auto divider = std::make_unique<PaneDivider>();
                   // A divider moves only if both its neighbours can change their size, since one
                   // gains what the other loses.
                   auto isFixed = [&](const Limits& pane) { return pane.isCollapsed || pane.minimum == pane.maximum; };
                   divider->axis = options.axis;
                   divider->setIdentity(inner.identifiedBy(i).identity());
                   divider->isVisible = options.showsDividers;
                   divider->canMove = !isFixed(limits[i]) && !isFixed(limits[i + 1]);
                   divider->pointer = inner.remember<PointerTarget>(i);
                   bool isRow = options.axis == Axis::horizontal;
                   divider->pointer->cursor = isRow ? Cursor::resizeLeftRight : Cursor::resizeUpDown;
                   // The divider moves with the pointer, so its own coordinates do too.
                   auto move = [=, again = layOutAgain(inner)](const DragValue& drag) {
                       Point by = drag.translation();
                       // Only the part of the pull along the axis counts.
                       moveDivider(*division, limits, i, isRow ? by.x : by.y);
                       again();
                   };
                   divider->pointer->drag = DragGesture{.changed = move, .minimumDistance = 1};
                   elements.push_back(std::move(divider));
               }
               auto element = std::make_unique<SplitElement>(std::move(elements));
               element->axis = options.axis;
               // Without lines the panes touch, but the dividers remain and can be caught by their
               // wider reach.
               element->thickness = options.showsDividers ? 1 : 0;
               element->panes = limits;
               element->division = division;
               // One value for each pane, also for those that never collapse, because painting
               // reads them by the pane's index.
               for (std::size_t i = 0; i < panes.size(); ++i)
                   element->hidden.push_back(Moving<double>::make(inner, panes[i].isCollapsed ? 1 : 0, i));
               return element;
           })
        .animation(Animation::easeInOut(0.25), collapsed);
}

} // namespace

SplitView::SplitView(SplitViewOptions options, std::vector<Pane> panes) : View(Panes{options, std::move(panes)}) {}

} // namespace mac
