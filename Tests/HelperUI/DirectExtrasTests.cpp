/*
 * Presses through the debug view of the extras on a test screen and checks which cards and buttons
 * react without an installed helper.
 */
#include <HelperUI/DirectExtras.h>

#include <Views/Screen.h>

#include <gtest/gtest.h>

using namespace norvale;

namespace {

/// Programs of tests aren't signed: the cards say so instead of reaching for the helper.
TEST(DirectExtras, DebugViewShowsWhyTheHelperCannotBeUsed) {
    DirectExtras extras;
    Screen screen(extras.debugView());
    EXPECT_TRUE(screen.shows("Unknown"));
    EXPECT_TRUE(screen.shows("Install the privileged helper first."));
    EXPECT_TRUE(screen.shows("Flush DNS Cache"));
    EXPECT_FALSE(screen.shows("Delete Local Snapshots"));
    EXPECT_FALSE(screen.press("Run"));

    // The refusal appears as the answer to pressing Install, not beforehand; the check before the
    // press makes sure that the later one proves something.
    const std::string refusal = "This build is not signed with a team; the helper can't be used.";
    EXPECT_FALSE(screen.shows(refusal));
    EXPECT_TRUE(screen.press("Install"));
    EXPECT_TRUE(screen.shows(refusal));
    if (const char* picture = std::getenv("PICTURE")) screen.savePicture(picture);
}

} // namespace
