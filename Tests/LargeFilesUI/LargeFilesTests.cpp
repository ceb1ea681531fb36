/*
 * Drives the screen for large files and its session together in a temporary home. Tests press
 * buttons or call the session, let the main queue run until a text or state appears, and then look
 * at the rows, the totals and the disk. A search fills the rows, which search text, filter and
 * sort order narrow and arrange; checked files are asked about, confirmed and moved, and can be
 * put back. The session is built from the access store and the screen from the session, so the
 * fixture declares them in that order.
 */
#include <LargeFilesUI/LargeFilesRootView.h>
#include <LargeFilesUI/LargeFilesTexts.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Services/ErrorAlert.h>
#include <Services/Settings.h>
#include <Support/RunFor.h>
#include <Support/TestHome.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>

#include <fcntl.h>
#include <gmock/gmock.h>
#include <unistd.h>

namespace norvale {
namespace {

using namespace testing;

constexpr std::int64_t megabyte = 1'000'000;

struct LargeFilesTest : Test {
    TestHome home;
    AccessStore access{Edition::direct};
    LargeFilesSession session{access};
    Screen screen{View(LargeFilesRootView{session}).modifier(ModuleScreen{ModulePalette::largeFiles}), {1000, 640}};

    /// Takes its room on the disk, but nothing is written.
    std::string file(const std::string& name, std::int64_t megabytes) {
        const auto path = home.write(name, "");
        const int opened = ::open(path.c_str(), O_WRONLY | O_CLOEXEC);
        // Reserves real blocks, because the sizes checked here are allocated ones; a file that was
        // merely stretched would take no room.
        EXPECT_EQ(::posix_fallocate(opened, 0, megabytes * megabyte), 0);
        ::close(opened);
        return path;
    }
    // Runs the main queue meanwhile, as results reach the screen through it. False means that the
    // text didn't come up in time.
    bool waitFor(const std::string& text) {
        return MainQueue::runUntil([&] { return screen.shows(text); });
    }
    void scan() {
        // The screen has to settle first so that the button is there to be pressed.
        screen.settle();
        ASSERT_TRUE(screen.press("Scan"));
        ASSERT_TRUE(waitFor("Check files to move them to the Trash"));
    }
    std::vector<std::string> shown() const {
        std::vector<std::string> names;
        for (const auto& row : *session.rows)
            names.push_back(row->name());
        return names;
    }
};

TEST_F(LargeFilesTest, FindsNarrowsRemovesAndPutsBack) {
    const auto film = file("Movies/Coast.mov", 70);
    std::filesystem::create_hard_link(film, home / "Movies/Same coast.mov");
    file("Music/Concert.wav", 55);
    file("Music/iTunes/iTunes Media/Song.mp3", 52);
    scan();
    EXPECT_THAT(shown(), ElementsAre("Coast.mov", "Same coast.mov", "Concert.wav", "Song.mp3"));
    // Two names of one film are listed, yet the total for videos equals the size of a single file.
    EXPECT_EQ(session.totals->fileBytes(LargeFileKind::videos), session.scan()->files[0].allocatedSize);

    // The flag beside each key reverses it: kinds run backwards while names run forwards within a
    // kind, unless the flag is read the other way round by the list below.
    session.sortOrder = mac::SortOrder{{"kind", true}, {"name", false}};
    EXPECT_THAT(shown(), ElementsAre("Song.mp3", "Concert.wav", "Same coast.mov", "Coast.mov"));

    // Matches regardless of case and anywhere in the list's names, here "Concert.wav".
    session.searchText = "CON";
    EXPECT_THAT(shown(), ElementsAre("Concert.wav"));
    session.searchText = "";
    session.filter = LargeFileKind::videos;
    session.sortOrder = mac::SortOrder{{"name", false}};
    EXPECT_THAT(shown(), ElementsAre("Same coast.mov", "Coast.mov"));

    // A locked file can't be checked; hidden ones stay checked.
    session.setMarked({film, home / "Movies/Same coast.mov", home / "Music/iTunes/iTunes Media/Song.mp3"}, true);
    // Three files were passed, but the song in the iTunes folder is locked, so two remain.
    EXPECT_EQ(session.markedFiles->size(), 2u);
    session.quickLook({film});
    session.removal.ask();
    ASSERT_TRUE(waitFor("Move 2 files to the Trash?"));
    EXPECT_TRUE(screen.shows("Coast.mov, 70 MB, Same coast.mov, 70 MB")) << "screen readers leave out single words";
    screen.press("Move to Trash");
    ASSERT_TRUE(waitFor("Moved 2 files to the Trash"));
    // The space of the two names counts once, rounded up to whole blocks of 4096 bytes: 70,000,000
    // leaves a rest of 3456, so 640 are added and 70,000,640 are freed.
    EXPECT_EQ(session.removal.result()->freedBytes, 70 * megabyte + (4096 - 70 * megabyte % 4096) % 4096);
    EXPECT_FALSE(home.has("Movies/Coast.mov"));
    // The preview showed a file that has just gone, so it must be closed.
    EXPECT_EQ(session.quickLookURL.get(), std::nullopt);
    EXPECT_EQ(session.filter.get(), FileFilter()) << "the filter is empty now";
    EXPECT_THAT(shown(), ElementsAre("Song.mp3", "Concert.wav"));

    screen.press("Put Back");
    ASSERT_TRUE(waitFor("Put back 2 of 2 files."));
    EXPECT_TRUE(home.has("Movies/Coast.mov"));
    screen.press("Done");
    // Putting files back starts a new search by itself after results were shown; all four rows
    // return with it.
    MainQueue::runUntil([&] { return session.phase() == LargeFilesSession::Phase::loaded; });
    EXPECT_EQ(session.rows->size(), 4u);

    session.startScan();
    session.stopScan();
    runFor(std::chrono::milliseconds(100));
    // A search that was stopped leaves no results to renew, so a restored file must not start one.
    session.trash.onRestored({{film, home / ".Trash/Coast.mov", 70}});
    EXPECT_EQ(session.phase(), LargeFilesSession::Phase::idle) << "nobody asked for a search";
}

TEST_F(LargeFilesTest, RemovesWhatWasConfirmedWhenTheListGoesMeanwhile) {
    const auto film = file("Movies/Coast.mov", 70);
    scan();
    session.setMarked({film}, true);
    session.removal.ask();
    session.confirmRemoval();
    // Starting and stopping a search takes the list away while the removal is under way; the
    // removal has to go on with the files that were confirmed.
    session.startScan();
    session.stopScan();
    MainQueue::runUntil([&] { return session.removal.stage() == TrashRemovalStage::finished; });
    EXPECT_FALSE(home.has("Movies/Coast.mov"));
}

/// A menu stays open when the disk of its files is ejected.
TEST_F(LargeFilesTest, SaysThatNothingIsLeftToExport) {
    struct Alerts : mac::ErrorAlert {
        std::vector<std::string> shown;
        // Takes the place of the shared alert while the test runs and gives it up in the
        // destructor, or later alerts would reach a destroyed object.
        Alerts() { setShared(this); }
        ~Alerts() override { setShared(nullptr); }
        void show(const std::string& problem, const std::string&) override { shown.push_back(problem); }
    } alerts;
    file("Movies/Coast.mov", 70);
    scan();
    session.exportAs(ExportFormat::csv, {home / "Movies/Coast.mov"});
    EXPECT_THAT(alerts.shown, IsEmpty());
    // This path isn't among the results, so no row is left to write and the alert is shown instead
    // of a file.
    session.exportAs(ExportFormat::csv, {"/Volumes/Backup/Coast.mov"});
    EXPECT_THAT(alerts.shown, ElementsAre("Nothing is left to export."));
}

TEST_F(LargeFilesTest, OfAWholeDiskItRemovesTheUsersOwnFiles) {
    // The home becomes a folder inside the searched one, which plays the whole disk.
    mac::setHomeFolder(home.makeFolder("me"));
    // Both hide the fixture's members, which were made before the home folder changed.
    AccessStore access{Edition::direct};
    LargeFilesSession session{access};
    const auto film = file("me/Movies/Coast.mov", 70), other = file("system/Coast.mov", 70);
    session.places.select({ScanLocation::Kind::folder, home.path(), "/"});
    session.startScan();
    ASSERT_TRUE(MainQueue::runUntil([&] { return session.phase() == LargeFilesSession::Phase::loaded; }));
    // Marking accepts or drops the file outside the home; either way it has to be on the disk at
    // the end.
    session.setMarked({film, other}, true);
    session.removal.ask();
    session.confirmRemoval();
    ASSERT_TRUE(MainQueue::runUntil([&] { return session.removal.stage() == TrashRemovalStage::finished; }));
    EXPECT_FALSE(home.has("me/Movies/Coast.mov"));
    EXPECT_TRUE(home.has("system/Coast.mov"));
}

TEST_F(LargeFilesTest, RemembersTheMinimumAndSearchesAgain) {
    EXPECT_EQ(session.minimumSize().bytes(), 50 * megabyte);
    file("Movies/Coast.mov", 70);
    session.setMinimumSize(100 * megabyte);
    // Nothing was searched yet, so a new minimum is stored without starting a search. Once there
    // are results, as below, it does start one.
    EXPECT_EQ(session.phase(), LargeFilesSession::Phase::idle);
    EXPECT_EQ(mac::Settings::standard().integer("LargeFiles.minimumSize"), 100 * megabyte);

    screen.settle();
    screen.press("Scan");
    ASSERT_TRUE(waitFor("No Big Files"));
    session.setMinimumSize(10 * megabyte);
    ASSERT_TRUE(waitFor("Coast.mov"));
}

TEST_F(LargeFilesTest, OffersToSearchAgainOnceThereIsAccess) {
    const std::string notice = "Desktop was not scanned because macOS protects it.";
    file("Desktop/Harbour.mov", 60);
    const auto film = file("Movies/Coast.mov", 70);
    scan();
    session.setMarked({film}, true);
    ASSERT_TRUE(waitFor(notice + " With Full Disk Access Norvale can search them."));
    // The presence of this folder is what the refreshed check takes as a sign of access.
    home.makeFolder("Library/Safari");
    access.refreshFullDiskAccess();
    ASSERT_TRUE(waitFor(notice));
    // A new search would drop the check marks, so access alone changes the notice and leaves the
    // search to the button.
    EXPECT_EQ(session.markedFiles->size(), 1u) << "nothing is searched by itself";
    ASSERT_TRUE(screen.press("Scan Again"));
    screen.settle();
    EXPECT_FALSE(screen.shows(notice));
    EXPECT_TRUE(waitFor("Harbour.mov"));
}

/// Results may stay open while files grow older.
TEST_F(LargeFilesTest, AgesAreThoseOfTheSearch) {
    LargeFile film{.path = "/Coast.mov"};
    // The film is 300 milliseconds short of a week old, and the wait of 400 below carries it
    // across the limit.
    film.lastUse = LastUse{mac::now() - std::chrono::days(7) + std::chrono::milliseconds(300)};
    const LargeFileScan scan{.root = "/", .files = {film}};
    session.show(scan, makeRows(scan));
    // On a slow machine the limit may have passed before the rows were made, so the test takes
    // whichever group the totals hold and demands that the filter agrees with it.
    const auto age = session.totals->fileCount(AgeBucket::lastWeek) == 1 ? AgeBucket::lastWeek : AgeBucket::overAWeek;
    runFor(std::chrono::milliseconds(400));
    session.filter = FileFilter(age);
    EXPECT_THAT(shown(), SizeIs(1));
}

TEST_F(LargeFilesTest, TheFreedSpaceCountsAFileOnceAllItsNamesAreGone) {
    const LargeFile first{.path = "/a", .allocatedSize = 10, .fileID = 1, .linkCount = 2},
        second{.path = "/b", .allocatedSize = 10, .fileID = 1, .linkCount = 2}, other{.path = "/c", .allocatedSize = 3};
    // The file has two links and /b is still there, so just the 3 bytes of /c are freed. With both
    // names gone its 10 bytes count once, which makes 13.
    EXPECT_EQ(freedBytes({first, second, other}, {"/a", "/c"}), 3);
    EXPECT_EQ(freedBytes({first, second, other}, {"/a", "/b", "/c"}), 13);
}

TEST(LargeFilesTexts, SummariesNameWhatIsHidden) {
    // The first two numbers are the files shown and the files found; they are told apart in the
    // text as soon as they differ.
    LargeFilesTexts::Summary all{12, 12, 50 * megabyte, 900 * megabyte, "ann"};
    EXPECT_EQ(LargeFilesTexts::summary(all), "12 files over 50 MB · 900 MB · ann");
    all.shown = 5;
    EXPECT_EQ(LargeFilesTexts::summary(all), "Showing 5 of 12 files over 50 MB · 900 MB · ann");
}

} // namespace
} // namespace norvale
