/*
 * Runs the shared module controls and the callout on a test screen. Control tests bind an observed
 * value, act on the screen by label and check both the value and what the control reports about
 * itself. Callout tests compare frames at a wide and a narrow size.
 */
#include <CommonUI/Callout.h>
#include <CommonUI/ModuleMenu.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <CommonUI/ModuleSearchField.h>
#include <CommonUI/ModuleSegmentedControl.h>

#include <Views/Screen.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

View inCleanup(View view) { return view.modifier(ModulePaletteStyle{ModulePalette::cleanup}); }

TEST(ModuleControls, TogglesAreCheckboxesWithTheirLabel) {
    Observed<bool> isOn = false;
    Screen screen(inCleanup(Toggle("Hidden files", isOn)));
    ASSERT_TRUE(screen.press("Hidden files"));
    EXPECT_TRUE(isOn);
    EXPECT_EQ(screen.find("Hidden files")->words.role, Role::checkBox);
    EXPECT_EQ(screen.find("Hidden files")->words.isChecked, true);
}

TEST(ModuleControls, ADisabledToggleStaysAsItIs) {
    Observed<bool> isOn = false;
    Screen screen(inCleanup(View(Toggle("Hidden files", isOn)).disabled()));
    // Both ways of using the toggle are tried. What they return doesn't matter here, only that the
    // value stays.
    screen.press("Hidden files");
    screen.click("Hidden files");
    EXPECT_FALSE(isOn);
}

TEST(ModuleControls, ASegmentCanBeChosen) {
    Observed<int> order = 1;
    Screen screen(inCleanup(ModuleSegmentedControl<int>{order, {{1, "Size"}, {2, "Name"}}}));
    EXPECT_EQ(screen.find("Size")->words.isSelected, true);
    ASSERT_TRUE(screen.click("Name"));
    EXPECT_EQ(order, 2);
    EXPECT_EQ(screen.find("Name")->words.isSelected, true);
    // The choice has to move: the segment chosen before may no longer report itself as selected.
    EXPECT_NE(screen.find("Size")->words.isSelected, true);
}

TEST(ModuleControls, ASearchIsClearedByItsButtonAndByEscape) {
    Observed<std::string> text = std::string();
    Screen screen(inCleanup(ModuleSearchField{text, "Search"}));
    // The button is there only while there is text to clear.
    EXPECT_FALSE(screen.shows("Clear Search"));
    text = "photo";
    ASSERT_TRUE(screen.press("Clear Search"));
    EXPECT_EQ(text.get(), "");
    EXPECT_FALSE(screen.shows("Clear Search"));
    text = "photo";
    // The click gives the field the keyboard, so that Escape reaches it.
    screen.click("Search");
    screen.key(Key::escape);
    EXPECT_EQ(text.get(), "");
}

TEST(ModuleControls, ACheckedMenuChoiceStillRuns) {
    int runs = 0;
    MenuItem item = ModuleMenuChoice{"Size", true, [&] { ++runs; }};
    EXPECT_TRUE(item.isChecked);
    // Being checked is only a mark. Choosing the current entry again still calls its action.
    item.action();
    EXPECT_EQ(runs, 1);
}

TEST(Callout, PutsItsSentenceAboveWhenThereIsNoRoomBeside) {
    Callout callout{"lock.shield", "Some folders can't be checked without Full Disk Access.", "Open Settings…",
                    Callout::ButtonKind::plain, [] {}};
    for (auto [width, isBeside] : {std::pair(700, true), {300, false}}) {
        Screen screen(callout, {double(width), 300});
        Rect text = screen.find(callout.text)->frame, button = screen.find(callout.buttonTitle)->frame;
        // Each comparison must equal its flag, so at 700 the text ends left of the button and not
        // above it, and at 300 the other way round.
        EXPECT_EQ(text.right() <= button.x, isBeside) << width;
        EXPECT_EQ(text.bottom() <= button.y, !isBeside) << width;
    }
}

TEST(Callout, ShowsItsWholeButtonInANarrowColumn) {
    Callout callout{"lock.shield", "2 folders were skipped.", "Open System Settings", Callout::ButtonKind::secondary,
                    [] {}};
    // A new screen for each width. It lives until the end of the return statement, long enough for
    // the width to be read.
    const auto buttonWidth = [&](double width) {
        return Screen(callout, {width, 300}).find(callout.buttonTitle)->frame.width;
    };
    // The wide screen gives the button's natural width, and a column of 256 must not squeeze it.
    EXPECT_EQ(buttonWidth(256), buttonWidth(700));
}

} // namespace
} // namespace norvale
