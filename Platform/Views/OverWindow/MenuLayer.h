#pragma once

#include <memory>
#include <vector>

#include "Element.h"
#include "Menu.h"
#include "Scrolling.h"

namespace mac {

/// The menus that are open in a window: one, and the submenus beside it. They get every key, but the keyboard's place
/// stays where it was, and with it the selection that their items may be about.
class MenuLayer {
public:
    struct Opening {
        /// The menu hangs below this part of the window, or begins at it when it is a mere point.
        Rect around;
        /// Clicks here still reach the window, as those on the other titles of a menu bar.
        Rect free;
        /// The left and right arrow keys, where there is no submenu to go to.
        std::function<void(int step)> neighbour;
        std::function<void()> closed;
    };
    /// One menu with what is highlighted in it.
    struct Level {
        /// Whoever draws them refers to them: what their actions hold may be large.
        std::shared_ptr<const std::vector<MenuItem>> all;
        Rect around;
        int highlighted = -1;
        /// Where it was put.
        Rect frame = {};
        /// For menus that are higher than the window.
        std::shared_ptr<Scrolling> scrolling = std::make_shared<Scrolling>();

        const std::vector<MenuItem>& items() const { return *all; }
        Rect row(int item) const;
        /// Scrolls so that the highlighted item can be seen.
        void showHighlighted() const;
    };

    /// Nothing opens without items.
    void open(std::vector<MenuItem> items, Opening opening);
    void close();
    bool isOpen() const { return !levels_.empty(); }
    const std::vector<Level>& levels() const { return levels_; }
    const Opening& opening() const { return opening_; }

    /// The pointer came to an item: its submenu opens, others close.
    void highlight(std::size_t level, int item);
    void choose(const MenuItem& item);
    void place(std::size_t level, Rect frame) { levels_[level].frame = frame; }
    bool key(const KeyEvent& event);

    std::function<void()> changed;

private:
    void step(int by);
    bool openSubmenu();
    bool enterSubmenu();
    void openNeighbour(int step);
    bool jumpTo(const std::string& typed);
    void redraw() const {
        if (changed) changed();
    }

    std::vector<Level> levels_;
    Opening opening_;
};

/// Groups resolved, and no separators at the ends or twice in a row.
std::vector<MenuItem> arranged(const std::vector<MenuItem>& items);

} // namespace mac
