/*
 * Shows the open menus of a window in a stack, with an element behind them that closes them on a
 * press or a context click. Each level becomes a MenuPanel wrapped in an element that measures it,
 * finds its place beside the rectangle it was opened from, and tells the shared MenuLayer the
 * resulting frame. The layer calls for a redraw through the callback that the body sets.
 */
#include "OpenMenus.h"

#include <cmath>

#include "Context.h"
#include "Describe.h"
#include "MenuPanel.h"
#include "Stack.h"

namespace mac {
namespace {

/// Puts a menu where there is room for it.
struct Placed : Element {
    std::shared_ptr<MenuLayer> layer;
    std::size_t level;

    Placed(std::unique_ptr<Element> inner, std::shared_ptr<MenuLayer> given, std::size_t number) :
        Element(std::move(inner)), layer(std::move(given)), level(number) {}

    Size sizeThatFits(const Proposal& offered) override {
        return {offered.width.value_or(0), offered.height.value_or(0)};
    }
    void arrange(Size window) override {
        // The layer may have fewer levels now than when this element was built, so the index is
        // checked before use.
        if (level >= layer->levels().size()) return;
        Size size = child()->measure({});
        const Rect& around = layer->levels()[level].around;
        constexpr double gap = MenuPanel::margin;
        // The first menu hangs 4 below its rectangle. A rectangle without height is just a point,
        // and the menu starts right there.
        double x = around.x, y = around.bottom() + (around.height > 0 ? gap : 0);
        if (level > 0) {
            // A submenu overlaps its parent by 4 and starts higher by the panel's padding, so that
            // its first row is level with the row that opened it.
            x = around.right() - gap;
            y = around.y - MenuPanel::padding;
            // No room on the right, so it goes to the left. In a window 800 wide, a row from 600
            // to 750 puts a menu 120 wide at 746, which would end at 866; it moves to 600 - 120 +
            // 4 = 484.
            if (x + size.width > window.width - gap) x = around.x - size.width + gap;
        } else if (y + size.height > window.height - gap && around.y - gap - size.height > gap) {
            y = around.y - gap - size.height;
        }
        // The lower bound is applied last: a menu larger than the window keeps its top left corner
        // in sight.
        x = std::max(gap, std::min(x, window.width - size.width - gap));
        y = std::max(gap, std::min(y, window.height - size.height - gap));
        Rect frame{std::round(x), std::round(y), size.width, size.height};
        layer->place(level, frame);
        child()->place(frame);
    }
};

/// Takes the clicks beside the menus, which close them.
struct Surroundings : Element {
    std::shared_ptr<MenuLayer> layer;
    std::shared_ptr<PointerTarget> pointer;

    Size sizeThatFits(const Proposal& offered) override {
        return {offered.width.value_or(0), offered.height.value_or(0)};
    }
    bool isHit(Point at) const override { return !layer->opening().free.contains(at); }
    std::shared_ptr<PointerTarget> pointerTarget() const override { return pointer; }
};

View surroundings(std::shared_ptr<MenuLayer> layer) {
    return describe([layer = std::move(layer)](Context& context) {
        auto element = std::make_unique<Surroundings>();
        element->layer = layer;
        element->pointer = context.remember<PointerTarget>();
        element->pointer->press = [layer](const PointerEvent&) { layer->close(); };
        element->pointer->contextMenu = [layer](const PointerEvent&) {
            layer->close();
            return true;
        };
        element->pointer->scroll = [](Point) { return true; };
        return element;
    });
}

} // namespace

View OpenMenus::body(Context& context) const {
    // Set before the early return, so that a closed layer can still ask for a redraw when it
    // opens.
    layer->changed = context.invalidation();
    if (!layer->isOpen()) return {};
    std::vector<View> all{surroundings(layer)};
    for (std::size_t i = 0; i < layer->levels().size(); ++i)
        all.push_back(describe(
            [layer = layer, i](Context& inner) { return wrap<Placed>(inner.build(MenuPanel{layer, i}), layer, i); }));
    return ZStack(Alignment::topLeading, std::move(all));
}

} // namespace mac
