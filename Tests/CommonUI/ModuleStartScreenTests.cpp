/*
 * Checks that the start screen scrolls when its content is taller than the window and stays put
 * when it fits. The history button serves as the mark, since its lower edge shows whether the
 * content was cut off.
 */
#include <CommonUI/ModuleStartScreen.h>

#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <gtest/gtest.h>

using namespace norvale;

TEST(ModuleScanStartScreen, ScrollsToWhatDoesNotFit) {
    const auto bottomAfterScrolling = [](double notices) {
        const ModuleScanStartScreen start{.symbol = "trash",
                                          .title = "Uninstaller",
                                          .summary = "Removes apps.",
                                          .historyTitle = "Recently Uninstalled",
                                          .onHistory = [] {},
                                          .onScan = [] {},
                                          .options = Text("Notices").frame({.height = notices})};
        Screen screen(start, {780, 600});
        const double before = screen.find("Recently Uninstalled")->frame.bottom();
        // From the middle of the window, and further than the content is long, so it ends at the
        // bottom.
        screen.tree().scrolled({390, 300}, {0, 1000});
        return std::pair(before, screen.find("Recently Uninstalled")->frame.bottom());
    };
    const auto [whole, still] = bottomAfterScrolling(20);
    EXPECT_LT(whole, 600);
    EXPECT_EQ(whole, still) << "nothing to scroll";
    const auto [cut, scrolled] = bottomAfterScrolling(300);
    // Notices 300 high push the button below the window's 600, and scrolling must bring it back
    // inside.
    EXPECT_GT(cut, 600);
    EXPECT_LT(scrolled, 600);
}
