#include <SampleSection/SampleHome.h>
#include <SampleSection/SampleSection.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <filesystem>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

struct SampleSectionTest : Test {
    SampleHome home;
    SampleSession session{std::chrono::milliseconds(5)};
    Screen screen{View(SampleSection{session}).modifier(ModuleScreen{ModulePalette::largeFiles})};

    bool waitFor(const std::string& text) {
        auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        MainQueue::runUntil([&] { return screen.shows(text) || std::chrono::steady_clock::now() > end; });
        return screen.shows(text);
    }
};

} // namespace

TEST_F(SampleSectionTest, GoesTheWholeWay) {
    screen.settle();
    EXPECT_TRUE(screen.press("Scan"));
    screen.settle();
    EXPECT_TRUE(screen.shows("Scanning…"));
    ASSERT_TRUE(waitFor("Nothing selected"));
    ASSERT_EQ(session.files->size(), 12u);

    EXPECT_TRUE(screen.press("Old installer.dmg"));
    screen.settle();
    EXPECT_TRUE(screen.press("Move to Trash…"));
    ASSERT_TRUE(waitFor("Move 1 file to the Trash?"));
    EXPECT_TRUE(screen.press("Move to Trash"));
    ASSERT_TRUE(waitFor("Moved 1 files to the Trash"));
    EXPECT_FALSE(std::filesystem::exists(home.path() + "/Downloads/Old installer.dmg"));
    EXPECT_EQ(session.files->size(), 11u);

    EXPECT_TRUE(screen.press("Put Back"));
    ASSERT_TRUE(waitFor("Put back 1 of 1 files."));
    EXPECT_TRUE(std::filesystem::exists(home.path() + "/Downloads/Old installer.dmg"));
    EXPECT_FALSE(screen.shows("Put Back"));
    EXPECT_TRUE(screen.press("Done"));
}

TEST_F(SampleSectionTest, StopsWhatRuns) {
    screen.settle();
    screen.press("Scan");
    screen.settle();
    EXPECT_TRUE(screen.press("Stop"));
    EXPECT_TRUE(waitFor("Recently Removed"));
    EXPECT_EQ(session.phase.get(), SampleSession::Phase::idle);

    screen.press("Scan");
    ASSERT_TRUE(waitFor("Nothing selected"));
    for (const auto& file : *session.files)
        session.toggle(file.path);
    screen.settle();
    screen.press("Move to Trash…");
    ASSERT_TRUE(waitFor("Move 12 files to the Trash?"));
    screen.press("Move to Trash");
    MainQueue::runUntil([&] { return session.stage->progress.has_value(); });
    screen.settle();
    EXPECT_TRUE(screen.press("Stop"));
    ASSERT_TRUE(waitFor("Done"));
    auto moved = session.removal()->handledPaths.size();
    EXPECT_GE(moved, 1u);
    EXPECT_EQ(session.removal()->notTriedCount, std::int64_t(12 - moved));
    EXPECT_TRUE(screen.shows("Stopped. " + std::to_string(12 - moved) + " checked files were not moved."));
}
