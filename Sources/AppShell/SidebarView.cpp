/*
 * Lays the sections out as equally high tiles that share the sidebar's height, with one font size
 * for all titles. body() derives the row height from the size it is given, then the room for a
 * title, then the font size, and hands the same three to each button. A click and the arrow keys
 * both end in `choose`. The view keeps no selection of its own: `selected` comes from outside.
 */
#include "SidebarView.h"

#include <CommonUI/GlassTile.h>
#include <Views/KeyboardArea.h>
#include <Views/TextWidth.h>

#include <algorithm>
#include <cmath>
#include <ranges>

namespace norvale {

namespace {

constexpr double gap = 10, leastRowHeight = 44, leastFontSize = 10;

// Grows with the row only between heights of 62.5 (10 points) and 87.5 (14 points).
double paddingIn(double rowHeight) { return std::clamp(0.16 * rowHeight, 10.0, 14.0); }
double iconSizeIn(double rowHeight) { return std::clamp(0.6 * rowHeight, 28.0, 60.0); }

// Three paddings are the two edges and the space between icon and title; 4 points stay spare. A
// row 60 high and 180 wide leaves 180 - 30 - 36 - 4 = 110. In a narrow sidebar the result can be
// negative.
double titleRoomIn(double rowHeight, double width) {
    return width - 3 * paddingIn(rowHeight) - iconSizeIn(rowHeight) - 4;
}

struct SidebarButton {
    AppSection section;
    bool isSelected;
    double rowHeight, titleRoom, fontSize;
    std::function<void()> action;

    Font font(Weight weight) const { return Font::system(fontSize, weight, FontDesign::rounded); }

    /// A title that breaks when it is selected, and so heavier, does so always: it must not jump.
    double titleWidth(const Font& shown) const {
        const std::string title = titleOf(section);
        // Whether to break is decided by the heavy weight, selected or not. One point less than
        // the title needs then forces the break, even where the lighter weight would still fit on
        // one line.
        return textWidth(title, font(Weight::heavy)) > titleRoom ? textWidth(title, shown) - 1 : infinity;
    }

    View body(Context&) const {
        const auto facts = factsOf(section);
        const Font shown = font(isSelected ? Weight::heavy : Weight::bold);
        View title = Text(titleOf(section))
                         .font(shown)
                         .foreground(Theme::textPrimary.opacity(isSelected ? 1 : 0.8))
                         .lineLimit(2)
                         .minimumScale(0.7)
                         .frame({.maxWidth = titleWidth(shown), .alignment = Alignment::leading})
                         .frame({.maxWidth = infinity, .alignment = Alignment::leading});
        View label = HStack{
            {.spacing = paddingIn(rowHeight)},
            ModuleIconTile{std::string(facts.symbol), iconSizeIn(rowHeight), facts.palette, isSelected},
            title,
        };
        return View(Button(label.padding({.horizontal = paddingIn(rowHeight)}), action))
            .buttonStyle(GlassTileButtonStyle{isSelected, std::min(20.0, 0.28 * rowHeight)})
            .frame({.height = rowHeight})
            .accessibilityLabel(titleOf(section))
            .accessibilitySelected(isSelected);
    }
};

} // namespace

double SidebarView::titleFontSize(const std::vector<std::string>& titles, double rowHeight, double width) {
    // Heavy, as the selected title is.
    auto widestWord = [&](double fontSize) {
        Font font = Font::system(fontSize, Weight::heavy, FontDesign::rounded);
        double widest = 0;
        for (auto& title : titles)
            for (auto word : std::views::split(title, ' '))
                widest = std::max(widest, std::ceil(textWidth(std::string(word.begin(), word.end()), font)));
        return widest;
    };
    // Starts from the size that suits the row, and leaves it only when the widest word doesn't
    // fit. Without any room there is nothing to scale by, so the usual size stays.
    double usual = std::clamp(0.28 * rowHeight, 14.0, 24.0), widest = widestWord(usual);
    double room = titleRoomIn(rowHeight, width);
    if (room <= 0 || widest <= room) return usual;
    // Scales in proportion first: at a usual size of 16.8, a word 140 wide and room for 110 give
    // 13.2, so 13. The loop then takes off whole points while the measured word is still too wide.
    double size = std::floor(usual * room / widest);
    // The font is cut wider for small sizes.
    while (size > leastFontSize && widestWord(size) > room)
        --size;
    // At the least size a word may still be too wide; the title's minimum scale can then shrink it
    // further.
    return std::max(leastFontSize, size);
}

View SidebarView::body(Context&) const {
    // The closures are called after body() has returned, so they hold a copy of the view instead
    // of `this`.
    auto tiles = [*this](const std::function<void()>& takeKeyboard) {
        return GeometryReader([*this, takeKeyboard](Size size) {
            // At least 1, so that an empty list doesn't divide by zero.
            double count = double(std::max<std::size_t>(sections.size(), 1));
            // The gaps come off before the height is shared: 8 tiles in 500 points get (500 - 70)
            // / 8 = 53.75 each. Below 44 a row shrinks no further, and the tiles together become
            // higher than the space.
            double rowHeight = std::max(leastRowHeight, (size.height - gap * (count - 1)) / count);
            std::vector<std::string> titles(sections.size());
            std::ranges::transform(sections, titles.begin(), titleOf);
            double room = titleRoomIn(rowHeight, size.width), fontSize = titleFontSize(titles, rowHeight, size.width);
            std::vector<View> buttons;
            for (AppSection section : sections) {
                // Taking the keyboard after a click lets the arrow keys go on from the chosen
                // tile.
                auto action = [choose = choose, takeKeyboard, section] {
                    choose(section);
                    takeKeyboard();
                };
                buttons.push_back(SidebarButton{section, section == selected, rowHeight, room, fontSize, action});
            }
            return VStack({.spacing = gap}, std::move(buttons));
        });
    };
    auto moveSelection = [*this](const KeyEvent& event) {
        bool isUp = event.chord == Key::up, isDown = event.chord == Key::down;
        auto current = std::ranges::find(sections, selected);
        // Other keys are reported as not handled, and so are the arrows when the selected section
        // isn't in the list, as it has no neighbours then.
        if ((!isUp && !isDown) || current == sections.end()) return false;
        if (isUp && current != sections.begin()) choose(*std::prev(current));
        if (isDown && std::next(current) != sections.end()) choose(*std::next(current));
        // An arrow at either end of the list chooses nothing but still counts as handled.
        return true;
    };
    return View(KeyboardArea(tiles))
        .onKey(moveSelection)
        .padding({.horizontal = 12, .top = 4, .bottom = 12})
        .windowDraggable();
}

} // namespace norvale
