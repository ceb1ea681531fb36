/*
 * Draws one open menu as a rounded panel of rows. The body first looks through the items to learn
 * which leading columns the menu needs, then builds the rows and adds up their heights to decide
 * whether they must scroll. The rows read the highlight from the shared MenuLayer and send taps
 * and hovering back to it, so no menu state is kept here. Shortcuts are turned into key symbols at
 * the end of a row.
 */
#include "MenuPanel.h"

#include "Context.h"
#include "EnvironmentKeys.h"
#include "KeptScrollArea.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"
#include "ViewTree.h"

namespace mac {
namespace {

constexpr Color surface{RGBA{0.975f, 0.975f, 0.98f, 0.99f}, RGBA{0.17f, 0.17f, 0.185f, 0.99f}};
constexpr Color edge{RGBA{0, 0, 0, 0.14f}, RGBA{1, 1, 1, 0.16f}};
constexpr Color line{RGBA{0, 0, 0, 0.1f}, RGBA{1, 1, 1, 0.12f}};

// Gathered over the whole menu before a row is built: one checked item makes all the ordinary rows
// leave room for a mark, and a menu without marks leaves none.
struct Columns {
    bool hasMarks = false, hasSymbols = false;
};

/// Fixed room for a mark before the titles, so that these stand in one line.
View mark(bool isThere, const std::string& symbol, double size) {
    View shown = isThere ? View(Symbol(symbol)).font(Font::system(size, Weight::semibold)) : View(Color::clear);
    return shown.frame({.width = 16, .height = 16}).accessibilityHidden();
}

View trailing(const MenuItem& item) {
    if (!item.items.empty()) return View(Symbol("chevron.right")).font(Font::system(9, Weight::bold));
    if (item.shortcut) return View(Text(shortcutText(*item.shortcut))).lineLimit(1);
    return {};
}

// The number is an index into the items of that level and must be in range. It is an int because
// the highlight uses -1 for no item.
View row(const std::shared_ptr<MenuLayer>& layer, std::size_t level, int number, const Columns& columns) {
    auto& shown = layer->levels()[level];
    const MenuItem& item = shown.items()[std::size_t(number)];
    if (item.kind == MenuItem::Kind::separator)
        return Rectangle().fill(line).frame({.height = 1}).padding({.horizontal = 10, .vertical = 5});
    // A disabled item is never lit, even if the layer names it as the highlighted one.
    bool isLit = item.isEnabled && shown.highlighted == number;
    Color soft = isLit ? Color::white.opacity(0.85) : Color::secondary;
    View content = HStack{
        {.spacing = 6},
        when(columns.hasMarks, [&] { return mark(item.isChecked, "checkmark", 10); }),
        when(columns.hasSymbols, [&] { return mark(!item.symbol.empty(), item.symbol, 13); }),
        View(Text(item.title)).lineLimit(1),
        Spacer(18),
        trailing(item).foreground(soft),
    };
    // This holds on to the list the row was built from and not to the level, because levels() may
    // have changed by the time of the tap.
    auto choose = [layer, all = shown.all, number] { layer->choose((*all)[std::size_t(number)]); };
    auto open = [layer, level, number] { layer->highlight(level, number); };
    // Entering a disabled row passes -1, just as leaving a row does, so the highlight goes out
    // instead of staying on the row before.
    auto hover = [layer, level, lit = item.isEnabled ? number : -1](bool isInside) {
        layer->highlight(level, isInside ? lit : -1);
    };
    Accessibility words{.role = Role::menuItem, .label = item.title, .isEnabled = item.isEnabled, .isWhole = true};
    // For an item with a submenu, an accessibility press highlights the row as the pointer would.
    // Other items are chosen.
    words.press = item.items.empty() ? std::function<void()>(choose) : open;
    // Set only where the menu has marks, so that plain items aren't described as unchecked.
    if (columns.hasMarks) words.isChecked = item.isChecked;
    words.isSelected = isLit;
    return content.font(Font::body)
        .foreground(isLit ? Color::white : Color::primary)
        .opacity(item.isEnabled ? 1 : 0.35)
        .padding({.horizontal = 9})
        .frame({.height = 22})
        .background(isLit ? View(RoundedRectangle(5).fill(Color::blue)) : View())
        .contentShape(Rectangle())
        .onTap(choose)
        .onHover(hover)
        .accessibility(words);
}

} // namespace

View MenuPanel::body(Context& context) const {
    Columns columns;
    auto& items = layer->levels()[level].items();
    for (auto& item : items) {
        columns.hasMarks |= item.isChecked;
        columns.hasSymbols |= !item.symbol.empty();
    }
    std::vector<View> rows;
    // What the window leaves after the panel's padding and the margin, above and below: a height
    // of 600 gives 600 - 2 * (5 + 4) = 582.
    double height = 0, room = context.tree().size().height - 2 * (padding + margin);
    for (int i = 0; i < int(items.size()); ++i) {
        rows.push_back(row(layer, level, i, columns).frame({.maxWidth = infinity, .alignment = Alignment::leading}));
        // The sum relies on heightOf agreeing with row(): 22 for an item, and 1 + 2 * 5 = 11 for a
        // separator. Change both together, or the test for scrolling goes wrong.
        height += heightOf(items[std::size_t(i)]);
    }
    View all = VStack({.alignment = HorizontalAlignment::leading, .spacing = 0}, std::move(rows));
    // With room for 582, thirty items need 660 and scroll in a frame of 582, while twenty need 440
    // and stand as they are. The scroll position lives in the level, outside this view.
    if (height > room) all = View(KeptScrollArea{{}, all, layer->levels()[level].scrolling}).frame({.height = room});
    RoundedRectangle outline(9);
    return all.padding(padding)
        .frame({.minWidth = 120})
        .background(outline.fill(surface).shadow(Color::black.opacity(0.26), 16, 0, 7))
        .overlay(outline.strokeBorder(edge).hitTesting(false))
        .fixedSize()
        .accessibility({.role = Role::menu, .isContainer = true});
}

std::string shortcutText(const KeyChord& chord) {
    static const std::pair<Key, const char*> names[] = {{Key::returnKey, "↩"},
                                                        {Key::escape, "⎋"},
                                                        {Key::tab, "⇥"},
                                                        {Key::space, "Space"},
                                                        {Key::up, "↑"},
                                                        {Key::down, "↓"},
                                                        {Key::left, "←"},
                                                        {Key::right, "→"},
                                                        {Key::home, "↖"},
                                                        {Key::end, "↘"},
                                                        {Key::pageUp, "⇞"},
                                                        {Key::pageDown, "⇟"},
                                                        {Key::deleteBackward, "⌫"},
                                                        {Key::deleteForward, "⌦"}};
    // The modifiers are added in the order macOS menus use: control, option, shift, command.
    std::string text;
    if (chord.modifiers.control) text += "⌃";
    if (chord.modifiers.option) text += "⌥";
    if (chord.modifiers.shift) text += "⇧";
    if (chord.modifiers.command) text += "⌘";
    // A key with a name ends the text here, so the character below is used only for keys that
    // aren't in the table.
    for (auto& [key, name] : names)
        if (chord.key == key) return text + name;
    return text + char(std::toupper(int(chord.character)));
}

} // namespace mac
