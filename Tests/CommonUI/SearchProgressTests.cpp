/*
 * Checks the texts of the search progress view and both ways to stop it.
 */
#include <CommonUI/SearchProgress.h>

#include <Views/Screen.h>
#include <gtest/gtest.h>

using namespace norvale;

TEST(SearchProgress, StopsWithItsButtonAndEscape) {
    int stops = 0;
    Screen screen(SearchProgress{"Looking for photos…", "120 of 300", 0.4, [&] { ++stops; }});
    EXPECT_TRUE(screen.shows("Looking for photos…"));
    EXPECT_TRUE(screen.shows("120 of 300"));
    screen.press("Stop");
    EXPECT_EQ(stops, 1);
    screen.key(Key::escape);
    // The view stays up after "Stop", so Escape calls the action again.
    EXPECT_EQ(stops, 2);
}
