/*
 * Shows the help view on a test screen, sends it clicks and keys, and checks which texts appear.
 * The links to the web pages are checked by edition and language.
 */
#include <HelpUI/HelpView.h>

#include <Views/Screen.h>

#include <gtest/gtest.h>

namespace norvale {
namespace {

HelpDocument twoTopics() {
    auto text = [](const char* words) { return std::vector<HelpBlock>{{HelpBlock::Kind::paragraph, words}}; };
    return {.intro = text("Welcome."),
            .topics = {{"cleanup", "Cleanup", text("Junk.")}, {"size", "Sizes", text("Numbers.")}}};
}

TEST(HelpView, FollowsClicksAndArrowKeys) {
    HelpModel model(twoTopics(), Edition::direct, {});
    Screen screen(HelpView{model}, {820, 110}); // so low that the list scrolls
    EXPECT_TRUE(screen.shows("Welcome."));
    // The list has the keyboard only after a click.
    screen.key(Key::down);
    // The key came before any click and already leads from the welcome text to the first topic.
    EXPECT_TRUE(screen.shows("Junk."));

    ASSERT_TRUE(screen.press("Sizes"));
    EXPECT_TRUE(screen.shows("Numbers."));
    EXPECT_FALSE(screen.shows("Welcome."));
    // "Sizes" is the last topic, so the key down has to stay there and not start again at the top.
    screen.key(Key::down);
    EXPECT_TRUE(screen.shows("Numbers."));
    screen.key(Key::up);
    EXPECT_TRUE(screen.shows("Junk."));
}

TEST(HelpView, SaysSoWhenThereIsNoHelp) {
    HelpModel model(HelpDocument{}, Edition::direct, {});
    Screen screen(HelpView{model}, {820, 560});
    EXPECT_TRUE(screen.shows("Help could not be loaded."));
}

TEST(HelpLinks, LeadToTheEditionsPages) {
    // English has no language part in its address, while German begins with /de; the app store
    // edition has a folder of its own.
    EXPECT_TRUE(HelpLinks::url("basics", Edition::direct, "en")->ends_with("/help/basics/"));
    EXPECT_TRUE(HelpLinks::url("basics", Edition::appStore, "de")->ends_with("/de/help/app-store/basics/"));
}

} // namespace
} // namespace norvale
