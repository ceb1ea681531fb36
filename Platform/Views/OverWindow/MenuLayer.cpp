/*
 * Keeps the open menus as a stack of levels: first the menu itself, then for each further level
 * the submenu of an item in the one before. Pointer and keys change the stack and then call
 * redraw, which tells `changed`. Frames come from outside through `place`, and the rows and the
 * scrolling are worked out from them. The key handling reads the last level without asking, so a
 * menu must be open when it is called.
 */
#include "MenuLayer.h"

#include "MenuPanel.h"

namespace mac {

static void appendArranged(const std::vector<MenuItem>& items, std::vector<MenuItem>& all) {
    for (auto& item : items) {
        // An empty list counts as following a separator, which drops those at the start. Groups
        // add to the same list, so the rule holds across their borders: separator, A, separator,
        // group(separator, B) becomes A, separator, B.
        bool isAfterSeparator = all.empty() || all.back().kind == MenuItem::Kind::separator;
        if (item.kind == MenuItem::Kind::group)
            appendArranged(item.items, all);
        else if (item.kind == MenuItem::Kind::item || !isAfterSeparator)
            all.push_back(item);
    }
}

std::vector<MenuItem> arranged(const std::vector<MenuItem>& items) {
    std::vector<MenuItem> all;
    appendArranged(items, all);
    // One is enough, since two separators never stand side by side in the list.
    if (!all.empty() && all.back().kind == MenuItem::Kind::separator) all.pop_back();
    return all;
}

static bool canHighlight(const MenuItem& item) { return item.kind == MenuItem::Kind::item && item.isEnabled; }

Rect MenuLayer::Level::row(int item) const {
    double y = frame.y + MenuPanel::padding - scrolling->offset.y;
    for (int i = 0; i < item; ++i)
        y += MenuPanel::heightOf(items()[std::size_t(i)]);
    return {frame.x, y, frame.width, MenuPanel::heightOf(items()[std::size_t(item)])};
}

// Needs a highlighted item, as row can't take -1; step and jumpTo set it just before.
void MenuLayer::Level::showHighlighted() const {
    Rect place = row(highlighted);
    double above = frame.y + MenuPanel::padding - place.y;
    // With a visible part from 100 to 300 and a row from 290 to 312, this is 12, and the menu
    // scrolls by just that much.
    double below = place.bottom() - (frame.bottom() - MenuPanel::padding);
    if (above > 0) scrolling->moveBy({0, -above});
    if (below > 0) scrolling->moveBy({0, below});
}

void MenuLayer::open(std::vector<MenuItem> items, Opening opening) {
    items = arranged(items);
    if (items.empty()) return;
    // Before opening_ is replaced, because close calls the `closed` of the old opening.
    if (isOpen()) close();
    opening_ = std::move(opening);
    levels_.push_back(
        {.all = std::make_shared<const std::vector<MenuItem>>(std::move(items)), .around = opening_.around});
    redraw();
}

void MenuLayer::close() {
    if (!isOpen()) return;
    levels_.clear();
    redraw();
    // Taken out first, so it runs once, and last, so it finds no menu open and may open another.
    if (auto closed = std::exchange(opening_.closed, {})) closed();
}

void MenuLayer::highlight(std::size_t level, int item) {
    // Another menu may have opened since the one that was pointed at was drawn.
    if (level >= levels_.size() || item >= int(levels_[level].items().size())) return;
    // Drops the submenus beyond this level; openSubmenu then adds the one of the new item, if it
    // has any.
    levels_.resize(level + 1);
    levels_[level].highlighted = item;
    openSubmenu();
    redraw();
}

bool MenuLayer::openSubmenu() {
    auto& level = levels_.back();
    if (level.highlighted < 0) return false;
    auto& chosen = level.items()[std::size_t(level.highlighted)];
    if (chosen.items.empty() || !chosen.isEnabled) return false;
    // The new level is complete before push_back may move the others, but `level` must not be used
    // after it.
    levels_.push_back({.all = std::make_shared<const std::vector<MenuItem>>(arranged(chosen.items)),
                       .around = level.row(level.highlighted)});
    return true;
}

void MenuLayer::choose(const MenuItem& item) {
    if (!item.isEnabled || !item.items.empty()) return;
    const auto action = item.action; // the item goes with its menu
    // The action runs when the menu is gone and `closed` has been called.
    close();
    if (action) action();
}

void MenuLayer::step(int by) {
    auto& level = levels_.back();
    int count = int(level.items().size());
    // Of 5 items, going up with none highlighted starts at 5 and tries 4, the last; going down
    // starts at -1 and tries 0. After `count` tries without a usable item nothing changes.
    int next = level.highlighted < 0 && by < 0 ? count : level.highlighted;
    for (int i = 0; i < count; ++i) {
        next = (next + by + count) % count;
        if (!canHighlight(level.items()[std::size_t(next)])) continue;
        level.highlighted = next;
        level.showHighlighted();
        return redraw();
    }
}

bool MenuLayer::enterSubmenu() {
    if (!openSubmenu()) return false;
    // The new level has no highlight yet, so this picks its first usable item.
    step(1);
    return true;
}

void MenuLayer::openNeighbour(int step) {
    // A copy: the menu that it opens brings an opening of its own.
    if (auto open = opening_.neighbour) open(step);
}

bool MenuLayer::jumpTo(const std::string& typed) {
    auto& level = levels_.back();
    for (int i = 0; !typed.empty() && i < int(level.items().size()); ++i) {
        auto& item = level.items()[std::size_t(i)];
        if (!canHighlight(item) || std::tolower(item.title[0]) != std::tolower(typed[0])) continue;
        level.highlighted = i;
        level.showHighlighted();
        redraw();
        return true;
    }
    return false;
}

bool MenuLayer::key(const KeyEvent& event) {
    auto& level = levels_.back();
    switch (event.chord.key) {
    case Key::escape: close(); break;
    case Key::up: step(-1); break;
    case Key::down: step(1); break;
    case Key::returnKey:
    case Key::space:
        if (level.highlighted < 0) break;
        // `level` is still valid here: when enterSubmenu returns false, nothing was added to
        // levels_.
        if (!enterSubmenu()) choose(level.items()[std::size_t(level.highlighted)]);
        break;
    case Key::right:
        if (!enterSubmenu()) openNeighbour(1);
        break;
    case Key::left:
        if (levels_.size() > 1) {
            // The level before still has its highlight, on the item whose submenu closes.
            levels_.pop_back();
            redraw();
        } else {
            openNeighbour(-1);
        }
        break;
    default: jumpTo(event.text);
    }
    // Keys that did nothing count as used too.
    return true;
}

} // namespace mac
