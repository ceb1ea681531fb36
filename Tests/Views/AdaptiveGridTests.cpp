/*
 * Checks how a grid divides its width into columns, that it builds few cells beyond the visible
 * ones, and that keyboard focus reaches rows further down. Column sizes are computed without a
 * screen. The other tests drive a `Screen` by scrolling and keys, then look at frames, at the
 * numbers `Photo` recorded and at the buttons pressed.
 */
#include <Views/AdaptiveGrid.h>

#include <ranges>
#include <set>

#include <gtest/gtest.h>

#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

namespace mac {
namespace {

TEST(AdaptiveGrid, HasAsManyColumnsAsFit) {
    struct Case {
        double maximumColumnWidth, gridWidth;
        int count;
        double width, leading;
    };
    // Columns are at least 200 wide with gaps of 16, so two need 2 * 200 + 16 = 416. In the last
    // case (630 - 16) / 2 = 307 is capped at 250, and (630 - 516) / 2 = 57 remains on the left.
    const Case cases[] = {
        {infinity, 416, 2, 200, 0}, // exactly two
        {infinity, 415, 1, 415, 0},
        {infinity, 100, 1, 100, 0}, // less than one
        {250, 630, 2, 250, 57},     // centred, as columns grow no further
    };
    for (const Case& c : cases) {
        AdaptiveColumns columns({200, c.maximumColumnWidth, 16}, c.gridWidth);
        EXPECT_EQ(columns.count, c.count) << c.gridWidth;
        EXPECT_EQ(columns.width, c.width) << c.gridWidth;
        EXPECT_EQ(columns.leading, c.leading) << c.gridWidth;
    }
}

struct Photo {
    int number;
    std::set<int>* built;
    View body(Context&) const {
        built->insert(number);
        // Later rows are taller, so the height of the first ones can't stand for them all.
        return Text("Photo " + std::to_string(number)).frame(100, number < 100 ? 50 : 80).accessibilityElement();
    }
};

TEST(AdaptiveGrid, BuildsOnlyWhatCanBeSeen) {
    std::set<int> built;
    auto photo = [&](int number) { return Photo{number, &built}; };
    View grid = AdaptiveGrid({100, 100, 10}, {ForEach(std::views::iota(0, 200), std::identity{}, photo)});
    Screen screen(ScrollArea(VStack({.spacing = 0}, {grid, Text("End")})), {210, 300});
    EXPECT_TRUE(screen.shows("Photo 9"));
    EXPECT_LT(built.size(), 20u);

    // Settling builds the rows that came into view, whose real heights can move the end, so
    // scrolling repeats until nothing moves.
    while (screen.tree().scrolled({100, 100}, {0, 1e6}))
        screen.settle();
    EXPECT_EQ(screen.find("End")->frame.bottom(), 300);
    EXPECT_EQ(screen.find("Photo 199")->frame.bottom(), screen.find("End")->frame.y);
    EXPECT_LT(built.size(), 60u);

    // Described anew, it stays where it is.
    screen.tree().invalidate();
    EXPECT_EQ(screen.find("End")->frame.bottom(), 300);
}

TEST(AdaptiveGrid, TabGoesOnBehindARowInWhichNothingCanBeUsed) {
    std::string pressed;
    auto button = [&](int number) {
        return Button(Text("Photo").frame(100, 50), [&, number] { pressed += std::to_string(number) + " "; })
            .buttonStyle(PlainButtonStyle{})
            .disabled(number % 2 == 1);
    };
    // One column fits, so each odd row holds nothing but a disabled button. Backwards from 6 come
    // 4, 2 and 0, then focus wraps round to 8.
    View grid = AdaptiveGrid({100, 100, 10}, {ForEach(std::views::iota(0, 10), std::identity{}, button)});
    Screen screen(ScrollArea(grid), {100, 120});
    for (bool isBackwards : {false, true})
        for (int i = 0; i < 4; ++i) {
            screen.key({Key::tab, {.shift = isBackwards}});
            screen.key(Key::space);
        }
    EXPECT_EQ(pressed, "0 2 4 6 4 2 0 8 ");
}

} // namespace
} // namespace mac
