/*
 * Drives a duplicates session and its rendered window together against files in a test home. A
 * test writes files, runs a search, then acts through button texts or directly on the session, and
 * checks the visible rows, the marks, the texts and the files on disk. Searches and moves finish
 * later on the main queue, so a test has to wait for a text or a phase before it looks at results.
 * The last test needs no session and checks the explaining texts alone.
 */
#include <DuplicatesUI/DuplicatesExport.h>
#include <DuplicatesUI/DuplicatesRootView.h>
#include <DuplicatesUI/DuplicatesTexts.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Services/Settings.h>
#include <Support/RunFor.h>
#include <Support/TestHome.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;

// The order of the members matters: the session is built from the access store and the screen from
// the session, so each must exist before the next and be destroyed after it.
struct DuplicatesSectionTest : Test {
    TestHome home;
    AccessStore access{Edition::direct};
    DuplicatesSession session{access};
    Screen screen{View(DuplicatesRootView{session}).modifier(ModuleScreen{ModulePalette::duplicates}), {1000, 640}};

    // Files with the same letter and length are duplicates. The default of 150'000 bytes lies
    // above the minimum of 100'000 that scan() sets.
    std::string file(const std::string& name, char content, std::size_t bytes = 150'000) {
        return home.write(name, std::string(bytes, content));
    }
    // Runs the main queue while it waits, since results could not reach the screen otherwise.
    // False means that the text did not appear.
    bool waitFor(const std::string& text) {
        return MainQueue::runUntil([&] { return screen.shows(text); });
    }
    // Needs at least one group of duplicates, or the awaited text will not come. A failed ASSERT
    // leaves this helper but not the test that called it.
    void scan() {
        session.setMinimumSize(100'000);
        screen.settle();
        ASSERT_TRUE(screen.press("Scan"));
        ASSERT_TRUE(waitFor("Check the copies to move to the Trash"));
    }
    // The number is a position among the rows visible now, so a filter, a new order or a move can
    // make it mean another group. A position past the end throws.
    const DuplicateGroupRow& group(std::size_t number) const { return *session.visibleRows->at(number); }
    std::vector<std::string> shown() const {
        std::vector<std::string> names;
        for (const auto& row : *session.visibleRows)
            names.push_back(row->name());
        return names;
    }
};

TEST_F(DuplicatesSectionTest, MovesExtrasAndPutsThemBack) {
    const auto film = file("Movies/Coast.mov", 'a', 300'000), copy = file("Movies/Old/Coast.mov", 'a', 300'000);
    const auto song = file("Music/iTunes/iTunes Media/Song.mp3", 'b'), other = file("Music/Song.mp3", 'b');
    file("Pictures/a.png", 'c');
    file("Pictures/b.png", 'c');
    scan();
    EXPECT_THAT(shown(), ElementsAre("Coast.mov", "Song.mp3", "a.png"));
    EXPECT_EQ(session.selectedGroupID(), film);

    EXPECT_TRUE(screen.press("Select Extras"));
    // Three groups of two files have one extra each.
    EXPECT_EQ(session.markedCount(), 3u);
    EXPECT_TRUE(session.isMarked(group(1).files[0])) << "the copy beside the locked one";
    // Changes the copy to keep after b.png was marked. The question still speaks of 3 copies; the
    // comparison at the time of the move refuses b.png, which leaves 2.
    file("Pictures/a.png", 'd');
    EXPECT_TRUE(screen.press("Move to Trash…"));
    ASSERT_TRUE(waitFor("Move 3 copies to the Trash?"));
    EXPECT_TRUE(screen.press("Move to Trash"));
    ASSERT_TRUE(waitFor("Moved 2 copies to the Trash"));
    EXPECT_TRUE(screen.shows("b.png: no longer the same as the copy to keep"));
    EXPECT_FALSE(home.has("Movies/Old/Coast.mov"));
    EXPECT_FALSE(home.has("Music/Song.mp3"));
    // A group that is down to one copy leaves the list, while the refused pair stays.
    EXPECT_THAT(shown(), ElementsAre("a.png"));
    EXPECT_EQ(session.markedCount(), 1u) << "what was refused can be tried again";

    EXPECT_TRUE(screen.press("Put Back"));
    ASSERT_TRUE(waitFor("Put back 2 of 2 files."));
    EXPECT_TRUE(home.has("Movies/Old/Coast.mov"));
    EXPECT_THAT(shown(), ElementsAre("Coast.mov", "Song.mp3", "a.png"));
    // The files put back return unmarked, so the one mark is still that of b.png.
    EXPECT_EQ(session.markedCount(), 1u);
}

TEST_F(DuplicatesSectionTest, PutBackKeepsTheFilterOfAStoppedSearch) {
    const auto picture = file("a.png", 'a');
    file("b.png", 'a');
    scan();
    session.setFilter(LargeFileKind::pictures);
    session.startScan();
    session.stopScan();
    // Reports a restored file directly, without a real move to the Trash, while the session has no
    // finished search to add it to.
    session.trash.onRestored({{picture, home / ".Trash/a.png", 150'000}});
    EXPECT_EQ(session.filter(), LargeFileKind::pictures);
}

TEST_F(DuplicatesSectionTest, LeavesACopyOfEachGroupUnchecked) {
    // Pairs of 150'000 and 140'000 bytes, so that the plain group comes first and the one with a
    // locked copy second.
    file("a.png", 'a');
    file("b.png", 'a');
    file("Music/iTunes/iTunes Media/Song.mp3", 'b', 140'000);
    file("Song.mp3", 'b', 140'000);
    scan();
    // The tie holds references, so plain and withLocked are the session's own rows and the
    // addresses compared below are meaningful.
    const auto& [plain, withLocked] = std::tie(group(0), group(1));
    session.setMarked(plain.files[0], true, plain);
    // Has no effect: files[0] is already marked, and this is the last copy left.
    session.setMarked(plain.files[1], true, plain);
    // Tries both copies. The locked one, here at position 0, takes no mark and counts as the copy
    // that stays, so files[1] may be marked.
    for (const DuplicateFileRow& copy : withLocked.files)
        session.setMarked(copy, true, withLocked);
    EXPECT_THAT(session.markedFiles.get(), ElementsAre(&plain.files[0], &withLocked.files[1]));
    EXPECT_FALSE(session.canToggle(plain.files[1], plain));
    EXPECT_TRUE(session.canToggle(plain.files[0], plain)) << "it can be unchecked";
    // With one of two copies marked in both groups, nothing more can be freed, so the sum equals
    // what the groups promise.
    EXPECT_EQ(session.markedBytes, plain.reclaimableBytes() + withLocked.reclaimableBytes());
    session.unmark(session.visibleRows);
    EXPECT_EQ(session.markedCount(), 0u);
}

TEST_F(DuplicatesSectionTest, InASmallWindowTheCopiesLieAboveTheBar) {
    file("a.png", 'a');
    file("b.png", 'a');
    scan();
    // A second screen on the same session shows the finished search at once, without another scan.
    Screen small{View(DuplicatesRootView{session}).modifier(ModuleScreen{ModulePalette::duplicates}), {740, 380}};
    // A text that is not on the screen gives a default rectangle, so the comparisons below fail
    // instead of following a null pointer.
    const auto place = [&](const std::string& name) {
        const auto* shown = small.find(name);
        return shown ? shown->frame : mac::Rect();
    };
    EXPECT_GT(place("Move b.png to the Trash").y, 0);
    EXPECT_LT(place("Move b.png to the Trash").bottom(), place("Select Extras").y);
}

TEST_F(DuplicatesSectionTest, NarrowsSortsAndKeepsAGroupSelected) {
    file("Movies/Coast.mov", 'a', 300'000);
    const auto harbour = file("Movies/Harbour/Coast.mov", 'a', 300'000);
    file("Pictures/b.png", 'b');
    file("Pictures/c.png", 'b');
    scan();
    // Selects the second copy, whose folder is the one searched for next, to see whether the
    // selection outlives the narrowing.
    session.selectedFiles = std::set{harbour};
    // Spaces around the text and the case of letters are ignored.
    session.setSearchText(" harbour ");
    EXPECT_THAT(shown(), ElementsAre("Coast.mov")) << "a copy's folder counts";
    // The 455 kB cover both groups, not just the one shown: in blocks of 4096 bytes a film takes
    // 303'104 and a picture 151'552, together 454'656.
    EXPECT_TRUE(screen.shows("Showing 1 of 2 groups · up to 455 kB to free · " + session.places.selected()->name));
    EXPECT_THAT(session.selectedFiles.get(), SizeIs(1)) << "the group is still selected";
    // These letters occur in the path Movies/Harbour, but a search does not match across the
    // slash, so no group is left to select.
    session.setSearchText("s/H");
    EXPECT_EQ(session.selectedRow.get(), nullptr);
    EXPECT_TRUE(screen.shows("Select a group to see its copies"));
    session.setSearchText("");
    session.setFilter(LargeFileKind::pictures);
    EXPECT_THAT(shown(), ElementsAre("b.png"));
    // The film is filtered out, so the first visible group is selected in its place, and the file
    // selection that belonged to the film is dropped.
    EXPECT_EQ(session.selectedRow->get(), &group(0));
    EXPECT_THAT(session.selectedFiles.get(), IsEmpty());
    session.setFilter({});
    session.sortOrder = mac::SortOrder{{"name", false}};
    // Names are ordered without regard to case; by bytes the capital C would come before b.
    EXPECT_THAT(shown(), ElementsAre("b.png", "Coast.mov"));

    const auto table = duplicatesTable(session.visibleRows, "Home", 100'000);
    EXPECT_THAT(table.title, StartsWith("Duplicates · Home · Larger than: 100 kB · "));
    EXPECT_THAT(table.rows, SizeIs(4));
    // One row per copy, led by the number of its group: two groups of two give four rows, and the
    // last is the second film. Its last column is the space on disk, 74 blocks of 4096 bytes.
    EXPECT_THAT(table.rows[3], ElementsAre("2", "Coast.mov", harbour, "Videos", _, "300 kB", "300000", "303104"));
}

TEST_F(DuplicatesSectionTest, StopsAndFailsWithoutOldResults) {
    file("a.png", 'a');
    file("b.png", 'a');
    scan();
    session.startScan();
    session.stopScan();
    // Gives a late result of the stopped search time to arrive; it must not fill the list again.
    runFor(std::chrono::milliseconds(100));
    EXPECT_EQ(session.phase(), DuplicatesSession::Phase::idle);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_EQ(mac::Settings::standard().integer("Duplicates.minimumSize"), 100'000);

    // Moves the whole home away so that the search cannot read its root. It has to be moved back
    // before the next search can succeed.
    std::filesystem::rename(home.path(), home.path() + "-gone");
    session.startScan();
    EXPECT_TRUE(waitFor(session.places.selected()->name + " could not be read."));
    std::filesystem::rename(home.path() + "-gone", home.path());
    // Nobody calls startScan here: showing the view again after a failure is enough to search. The
    // screen is gone after this line, but the search goes on in the session.
    Screen(View(DuplicatesRootView{session}), {1000, 640}).settle();
    EXPECT_TRUE(MainQueue::runUntil([&] { return !shown().empty(); })) << "who comes back sees more";
}

TEST_F(DuplicatesSectionTest, PutBackSearchesWhereNothingWasFound) {
    using enum DuplicatesSession::Phase;
    file("a.png", 'a');
    session.setMinimumSize(100'000);
    screen.settle();
    // Calls the session directly and waits for the phase, because a single file gives no group and
    // so nothing to check.
    session.startScan();
    ASSERT_TRUE(MainQueue::runUntil([&] { return session.phase() == loaded; }));
    // b.png is written only now, after the search has ended, as if it had just come back from the
    // Trash.
    const std::vector<TrashedItem> copy{{file("b.png", 'a'), home / ".Trash/b.png", 150'000}};
    session.trash.onRestored(copy);
    // There is no group that the file could rejoin, so its duplicates can be found only by
    // searching again.
    EXPECT_EQ(session.phase(), scanning);
    EXPECT_TRUE(MainQueue::runUntil([&] { return !shown().empty(); }));
    EXPECT_EQ(session.progress().fraction(), 1) << "a quick first search is shown for longer than it takes";
    session.trash.onRestored(copy);
    // Now the group is listed, and the same report leaves the phase at loaded instead of starting
    // a search.
    EXPECT_EQ(session.phase(), loaded);
}

TEST(DuplicatesTexts, TellWhyACopyFreesLess) {
    DuplicateFile file;
    // Takes file by reference, so the link count set further down applies to the later notes. The
    // number is what deleting the file would free.
    const auto note = [&](std::vector<DuplicateFile> files, std::int64_t freed) {
        return DuplicatesTexts::spaceNote(file, {std::move(files), freed});
    };
    EXPECT_EQ(note({file}, 10), "");
    EXPECT_THAT(note({file}, 0), HasSubstr("outside this search"));
    EXPECT_THAT(note({file, file}, 10), HasSubstr("another copy in this group"));
    file.linkCount = 2;
    // Another copy is in the group here too, but the file's own second name is the reason given.
    EXPECT_THAT(note({file, file}, 0), HasSubstr("other names"));
    // A lock with nothing filled in is treated as CapCut's.
    EXPECT_EQ(DuplicatesTexts::note(DuplicateLock{}), "Part of CapCut's own data. Clear it in CapCut.");
}

} // namespace
} // namespace norvale
