/*
 * Drives the sample section from search to removal and back, through its screen or through its
 * session. The fixture joins a home folder with sample files, a SampleSession and a Screen that
 * shows it. Since searches and removals finish later on the main queue, the tests wait for a text
 * or a stage before they look at rows or files. The later tests start searches at awkward moments,
 * such as during a removal or while its question is open.
 */
#include <SampleSection/SampleHome.h>
#include <SampleSection/SampleRootView.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Services/OpenPanel.h>
#include <Support/RunFor.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <filesystem>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

// The order of the members matters: the session is built from the access store, and the screen's
// view from the session.
struct SampleSectionTest : Test {
    SampleHome home;
    AccessStore access{Edition::direct};
    SampleSession session{access};
    Screen screen{View(SampleRootView{session}).modifier(ModuleScreen{ModulePalette::largeFiles})};

    // Runs the main queue until the text is on the screen, and tells whether it came.
    bool waitFor(const std::string& text) {
        return MainQueue::runUntil([&] { return screen.shows(text); });
    }
    void scan() {
        screen.settle();
        ASSERT_TRUE(screen.press("Scan"));
        ASSERT_TRUE(waitFor("Check files to move them to the Trash"));
    }
    // Needs the rows of a finished scan. A name that isn't among them marks nothing and reports
    // nothing, so the failure shows in a later step.
    void check(const std::string& name) {
        for (const SampleFile& file : *session.rows)
            if (file.name() == name) session.setMarked(file.number, true);
        screen.settle();
    }
};

} // namespace

TEST_F(SampleSectionTest, GoesTheWholeWay) {
    scan();
    ASSERT_EQ(session.rows->size(), 6u); // Documents and Downloads need Full Disk Access
    EXPECT_TRUE(screen.shows("Open Settings…"));
    check("Rehearsal 12.wav");
    // The button with the dots opens the question, and the one without them, below, confirms it.
    EXPECT_TRUE(screen.press("Move to Trash…"));
    ASSERT_TRUE(waitFor("Move 1 file to the Trash?"));
    EXPECT_TRUE(screen.press("Move to Trash"));
    ASSERT_TRUE(waitFor("Moved 1 file to the Trash"));
    EXPECT_FALSE(std::filesystem::exists(home.path() + "/Music/Rehearsal 12.wav"));
    EXPECT_EQ(session.rows->size(), 5u);

    EXPECT_TRUE(screen.press("Put Back"));
    ASSERT_TRUE(waitFor("Put back 1 of 1 file."));
    EXPECT_TRUE(std::filesystem::exists(home.path() + "/Music/Rehearsal 12.wav"));
    EXPECT_EQ(session.rows->size(), 6u);
    EXPECT_FALSE(screen.shows("Put Back"));
    EXPECT_TRUE(screen.press("Done"));
}

TEST_F(SampleSectionTest, RemovesWhatASearchBeyondTheHomeFolderFoundInIt) {
    struct Panel : OpenPanel {
        std::string folder;
        std::vector<std::string> choose(const OpenPanelRequest&) override { return {folder}; }
    } panel;
    // The search begins above the home folder, yet the file lies within it and must still be
    // removable.
    panel.folder = std::filesystem::path(home.path()).parent_path();
    OpenPanel::setShared(&panel);
    scan();
    session.places.chooseFolder();
    // The panel is a local object, so the shared pointer to it must be gone before the test ends.
    OpenPanel::setShared(nullptr);
    ASSERT_TRUE(waitFor("Check files to move them to the Trash"));
    check("Rehearsal 12.wav");
    session.removal.ask();
    session.confirmRemoval();
    MainQueue::runUntil([&] { return session.removal.stage() == TrashRemovalStage::finished; });
    EXPECT_TRUE(session.removal.result()->record);
}

TEST_F(SampleSectionTest, ASearchThatWasReplacedChangesNothing) {
    scan();
    session.startScan(); // another place was chosen, twice
    session.startScan();
    session.stopScan();
    // Gives results of the stopped searches time to arrive, which they must do without leaving the
    // idle phase.
    runFor(std::chrono::milliseconds(100));
    EXPECT_EQ(session.phase(), SampleSession::Phase::idle);
    session.startScan();
    ASSERT_TRUE(waitFor("Check files to move them to the Trash"));
    EXPECT_EQ(session.rows->size(), 6u);
}

TEST_F(SampleSectionTest, AFolderThatIsGoneIsToldOf) {
    screen.settle();
    std::filesystem::rename(home.path(), home.path() + "-gone");
    ASSERT_TRUE(screen.press("Scan"));
    EXPECT_TRUE(waitFor("Can't Search Here"));
    // Gives the folder its name back before the fixture is torn down.
    std::filesystem::rename(home.path() + "-gone", home.path());
}

TEST_F(SampleSectionTest, ASearchThatBeginsDuringARemovalLosesNothing) {
    scan();
    check("Rehearsal 12.wav");
    session.removal.ask();
    session.confirmRemoval();
    session.startScan(); // the disk was ejected, or another place chosen
    MainQueue::runUntil([&] { return session.removal.stage() == TrashRemovalStage::finished; });
    ASSERT_TRUE(session.removal.result()->record);
    // The record has to reach the history despite the new search, or the file couldn't be put
    // back.
    EXPECT_EQ(session.trash.records().size(), 1u);
    session.removal.close();
    ASSERT_TRUE(waitFor("Check files to move them to the Trash"));
    EXPECT_TRUE(session.markedFiles->empty());
}

TEST_F(SampleSectionTest, AQuestionWithNothingCheckedAnyMoreClosesByItself) {
    scan();
    check("Rehearsal 12.wav");
    session.removal.ask();
    ASSERT_TRUE(waitFor("Move 1 file to the Trash?"));
    // The new search drops the check marks, which leaves the open question with nothing to ask
    // about.
    session.startScan(); // the disk was ejected
    MainQueue::runUntil([&] { return session.removal.stage() == TrashRemovalStage::none; });
    ASSERT_TRUE(waitFor("Check files to move them to the Trash"));
    check("Rehearsal 12.wav");
    EXPECT_EQ(session.removal.stage(), TrashRemovalStage::none) << "nobody asked again";
}
