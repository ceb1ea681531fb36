#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Events.h"
#include "State.h"
#include "View.h"

namespace mac {

class ViewTree;

/// One line of a menu, or several.
///
///     {{"Show in Finder", [=] { reveal(path); }},
///      {.title = "Quick Look", .action = look, .symbol = "eye", .isEnabled = hasSelection},
///      MenuItem::separator(),
///      MenuItem::submenu("Sort By", {MenuItem::choices(order, {{Order::size, "Size"}, {Order::name, "Name"}})})}
struct MenuItem {
    enum class Kind { item, separator, group };

    std::string title;
    std::function<void()> action;
    std::string symbol;
    bool isChecked = false, isEnabled = true;
    /// Shown at the right. In the main menu it also works while the menu is closed.
    std::optional<KeyChord> shortcut;
    /// With items of its own it opens a menu beside itself.
    std::vector<MenuItem> items;
    Kind kind = Kind::item;

    static MenuItem separator() { return {.kind = Kind::separator}; }
    static MenuItem submenu(std::string title, std::vector<MenuItem> items) {
        return {.title = std::move(title), .items = std::move(items)};
    }
    /// These items stand in the menu as if they were written there.
    static MenuItem group(std::vector<MenuItem> items) { return {.items = std::move(items), .kind = Kind::group}; }
    /// One line for each value, with a check mark at the one in force.
    template <std::equality_comparable T>
    static MenuItem choices(const Binding<T>& chosen,
                            std::type_identity_t<std::vector<std::pair<T, std::string>>> options) {
        std::vector<MenuItem> items;
        for (auto& [value, name] : options)
            items.push_back(
                {.title = name, .action = [chosen, v = value] { chosen.set(v); }, .isChecked = chosen.get() == value});
        return group(std::move(items));
    }
};

/// Makes the items when the menu opens, so that they are always up to date.
using MenuItems = std::function<std::vector<MenuItem>()>;

/// A button that opens a menu below itself. It is drawn by the button style around it, so any look can be given to it:
///
///     Menu(MyLabel{"Export"}, items).buttonStyle(PlainButtonStyle{})
struct Menu : View {
    /// A title with a small arrow.
    Menu(const std::string& title, MenuItems items);
    Menu(const char* title, MenuItems items) : Menu(std::string(title), std::move(items)) {}
    Menu(View label, MenuItems items);
};

/// The platform's pop-up button: shows the chosen value and offers the others.
template <std::equality_comparable T>
Menu picker(const Binding<T>& chosen, std::type_identity_t<std::vector<std::pair<T, std::string>>> options) {
    std::string title;
    for (auto& [value, name] : options)
        if (value == chosen.get()) title = name;
    return Menu(title, [=] { return std::vector<MenuItem>{MenuItem::choices(chosen, options)}; });
}

/// The titles of an application's menus side by side, each of which opens one. The items are submenus.
struct MenuBar : View {
    explicit MenuBar(MenuItems menus);
};

/// Opens a context menu at a point of the window's content. Nothing opens without items. What is held goes when the
/// menu closes.
void showMenu(ViewTree& tree, std::vector<MenuItem> items, Point at, std::shared_ptr<const void> held = {});

/// Runs the item with that shortcut, unless it is disabled. Answers whether there is one.
bool runMenuShortcut(const std::vector<MenuItem>& items, const KeyEvent& event);

} // namespace mac
