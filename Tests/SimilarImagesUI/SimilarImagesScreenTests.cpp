/*
 * Drives the similar images screen from scan to removal and back, partly by its visible texts and
 * buttons and partly through the session behind it. Searching, removing and restoring finish later
 * on the main queue, so a test has to run that queue until the expected state appears before it
 * goes on. The photos are real files in a test home, which lets the tests compare the screen with
 * the disk.
 */
#include <SimilarImagesKit/SimilarPhotos.h>
#include <SimilarImagesUI/SimilarImagesRootView.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Support/RunFor.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <filesystem>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;

struct SimilarImagesScreenTest : Test {
    SimilarPhotos home;
    AccessStore access{Edition::direct};
    SimilarImagesSession session{access};
    // The view works on the session, and the session on the access store, so the three must be
    // declared in this order.
    Screen screen{View(SimilarImagesRootView{session}).modifier(ModuleScreen{ModulePalette::similarImages})};

    /// Large enough for the search: what follows the picture in its file doesn't count.
    std::string photo(const std::string& name, int sceneSeed, int quality) const {
        const auto bytes = mac::Picture::fromImage(SimilarPhotos::scene(sceneSeed)).jpeg(quality);
        return home.write(name, bytes + std::string(100'000, ' '));
    }
    // Returns the result of the wait, so a test should assert it rather than go on with a screen
    // that never got there.
    bool waitFor(const std::string& text) {
        return mac::MainQueue::runUntil([&] { return screen.shows(text); });
    }
};

TEST_F(SimilarImagesScreenTest, GoesTheWholeWay) {
    // The higher quality makes beach.jpg the best of the pair, so Select All But Best checks only
    // the other. The forest has no partner and therefore isn't listed.
    const auto kept = photo("Pictures/beach.jpg", 1, 95), extra = photo("Pictures/beach 2.jpg", 1, 40);
    photo("Pictures/forest.jpg", 2, 90);
    screen.settle();
    ASSERT_TRUE(screen.press("Scan"));
    ASSERT_TRUE(waitFor("Check the photos to move to the Trash"));
    EXPECT_TRUE(screen.shows("beach.jpg"));
    EXPECT_FALSE(screen.shows("forest.jpg"));

    ASSERT_TRUE(screen.press("Select All But Best"));
    ASSERT_TRUE(screen.press("Move to Trash…"));
    ASSERT_TRUE(waitFor("Move 1 photo to the Trash?"));
    ASSERT_TRUE(screen.press("Move to Trash"));
    ASSERT_TRUE(waitFor("Moved 1 file to the Trash"));
    EXPECT_FALSE(std::filesystem::exists(extra));
    EXPECT_TRUE(std::filesystem::exists(kept));
    EXPECT_TRUE(session.groups().empty());

    // No group is left, but the way back is.
    ASSERT_TRUE(screen.press("Done"));
    ASSERT_TRUE(waitFor("No Similar Images"));
    ASSERT_TRUE(screen.press("Recently Removed"));
    // The button may not be there yet, so the press itself is the condition and is tried until it
    // succeeds.
    mac::MainQueue::runUntil([&] { return screen.press("Put Back"); });
    ASSERT_TRUE(waitFor("Put back 1 of 1 file."));
    EXPECT_TRUE(std::filesystem::exists(extra));
    EXPECT_EQ(session.groups().size(), 1u);
    EXPECT_TRUE(session.marked->images.empty());
}

TEST_F(SimilarImagesScreenTest, ACopyThatTakesAPhotosPlaceIsNotChecked) {
    home.photo("other.jpg", 1, 40);
    std::filesystem::copy_file(home.photo("a.jpg", 1, 90), home / "b.jpg");
    // Checks the first image and returns the first marked id. A mark left over from before the
    // removal would come first and show up here.
    const auto check = [&] {
        const auto& group = *session.groups().at(0);
        session.setMarked(*group.images().at(0), group, true);
        return session.marked->images.at(0)->id();
    };
    session.show(home.search());
    // Only the path that was checked goes. The image lives on under the path of its copy, which
    // gives it another id.
    session.removesCopies = false;
    const auto first = check();
    session.removal.ask();
    session.confirmRemoval();
    mac::MainQueue::runUntil([&] { return session.removal.stage() == TrashRemovalStage::finished; });
    EXPECT_NE(check(), first);
    session.trash.putBack(*session.removal.record());
    mac::MainQueue::runUntil([&] { return !session.trash.isRestoring(); });
    // With the file back the image has its first id again, and the mark set on the copy must not
    // pass over to it.
    EXPECT_EQ(session.groups().at(0)->images().at(0)->id(), first);
    EXPECT_THAT(session.marked->images, IsEmpty());
}

TEST_F(SimilarImagesScreenTest, ASearchThatWasStoppedShowsNothing) {
    photo("beach.jpg", 1, 90);
    screen.settle();
    session.startScan();
    session.startScan();
    // One stop must end the search even after two starts. The wait that follows gives a late
    // result time to arrive, if there were one.
    session.stopScan();
    runFor(std::chrono::milliseconds(100));
    EXPECT_EQ(session.phase(), SimilarImagesSession::Phase::idle);
    session.startScan();
    EXPECT_TRUE(waitFor("No Similar Images"));
    EXPECT_TRUE(screen.shows("1 photo compared. Photos smaller than 100 kB are skipped."));
    EXPECT_EQ(session.fraction(), 1) << "a quick first search is shown for longer than it takes";

    const auto restored = photo("beach 2.jpg", 1, 40);
    // The last result has no group this photo could return to, so a restore has to start a new
    // search, which then pairs it with beach.jpg.
    session.trash.onRestored({{restored, home / ".Trash/beach 2.jpg", 100'000}});
    EXPECT_EQ(session.phase(), SimilarImagesSession::Phase::scanning);
    EXPECT_TRUE(mac::MainQueue::runUntil([&] { return !session.groups().empty(); }));
}

} // namespace
} // namespace norvale
