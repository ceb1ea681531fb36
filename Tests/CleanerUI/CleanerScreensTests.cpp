/*
 * Plays through the cleaner section by its visible texts and buttons, from the scan over the
 * review to the clean. Presses act on the screen, the screen on the session, and the session works
 * on the files of a test home. As that work goes on in the main queue, the tests run the queue
 * until a text or state appears and let the screen settle before they look at it.
 */
#include <CleanerUI/CleanTexts.h>
#include <CleanerUI/CleanerRootView.h>

#include <Support/TestHome.h>
#include <Views/Screen.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

/// The section as a person uses it.
struct CleanerScreensTest : Test {
    // Members are built in this order: the session refers to the access store and the screen to
    // the session, so neither may move up.
    TestHome home;
    AccessStore access{Edition::direct};
    CleanupSession session{access};
    Screen screen{CleanerRootView{session}};

    CleanerScreensTest() {
        home.write("Library/Caches/scraps/data", std::string(20'000, 'x'));
        home.write("Library/Caches/org.example.tool/data", std::string(40'000, 'x'));
        home.write("Library/Caches/CocoaPods/data", std::string(60'000, 'x'));
    }
    void waitFor(const std::string& name) {
        mac::MainQueue::runUntil([&] { return screen.shows(name); });
        screen.settle();
    }
    void scan() {
        ASSERT_TRUE(screen.press("Scan"));
        waitFor("Review Details");
    }
};

} // namespace

TEST_F(CleanerScreensTest, FromTheFirstScanToTheLastNotice) {
    scan();
    EXPECT_TRUE(screen.shows("of junk found"));
    EXPECT_TRUE(screen.shows("Some locations were skipped because they need Full Disk Access."));

    ASSERT_TRUE(screen.press("Review System Junk"));
    screen.settle();
    // The scan had selected this item, so the press takes it out of the selection.
    ASSERT_TRUE(screen.press("scraps"));
    screen.settle();
    // What counts is the space on the disk: 40,000 bytes fill 10 blocks of 4,096, which is 40,960
    // bytes or 41 kB.
    EXPECT_TRUE(screen.shows("1 item selected · 41 kB"));

    ASSERT_TRUE(screen.press("Clean 41 kB"));
    waitFor("Clean 41 kB?");
    // The first button only opened the confirmation; this one in it starts the clean.
    ASSERT_TRUE(screen.press("Clean"));
    mac::MainQueue::runUntil([&] { return session.showsCleanSummary(); });
    screen.settle();
    EXPECT_FALSE(home.has("Library/Caches/org.example.tool"));
    EXPECT_TRUE(home.has("Library/Caches/scraps/data"));
    // Searches for the very sentence that CleanTexts makes from the report, so the screen has to
    // show it unchanged.
    const AccessibleNode* result = screen.find(CleanTexts::summary(*session.report()));
    ASSERT_TRUE(result);
    EXPECT_EQ(result->words.role, Role::alert);
    EXPECT_EQ(result->changesOf, 0u) << "spoken, though the bar begins with it";
    EXPECT_TRUE(screen.shows("0 items selected · Zero kB"));
}

TEST_F(CleanerScreensTest, ACardsBoxSelectsTheCategoryWithoutOpeningIt) {
    scan();
    const auto selected = session.selection().count();
    ASSERT_TRUE(screen.click("Select Developer Junk"));
    screen.settle();
    EXPECT_EQ(session.phase(), CleanupSession::Phase::results);
    // The CocoaPods cache is the one selected item in that category, so the count falls by one.
    EXPECT_EQ(session.selection().count(), selected - 1);
}

TEST_F(CleanerScreensTest, ALockedGroupSaysWhatItNeeds) {
    scan();
    EXPECT_TRUE(screen.shows("Not scanned"));
    EXPECT_FALSE(screen.shows("Zero kB")) << "nobody knows what lies there";
    screen.press("Review Trash");
    screen.settle();
    EXPECT_TRUE(screen.shows("Trash, Not scanned"));
    EXPECT_TRUE(screen.shows("This location needs Full Disk Access."));
    EXPECT_TRUE(screen.shows("Open System Settings"));

    home.write(".Trash/film.mov", std::string(20'000, 'x'));
    // The access check needs a Safari folder that it can open; until now this home had none, and
    // access counted as missing.
    home.makeFolder("Library/Safari");
    access.refreshFullDiskAccess(); // it was given meanwhile
    screen.settle();
    EXPECT_FALSE(screen.shows("Open System Settings"));
    // Access alone does not fill in the findings. The old ones stay until a new scan, and after it
    // the offer to scan again disappears.
    ASSERT_TRUE(screen.press("Scan Again"));
    waitFor("Review Details");
    EXPECT_FALSE(screen.shows("Scan Again"));
    EXPECT_FALSE(session.findings()->category("trash")->items->empty());
}
