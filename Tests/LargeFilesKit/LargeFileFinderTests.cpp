/*
 * Searches a temporary home for large files and moves what was found to the Trash, checking the
 * results, the log lines and the disk. The finder's list carries size, dates and file number of
 * each file; the remover compares such facts with the disk again, so a file that was replaced
 * after the search stays where it is. Tests that need a special case fill in the list by hand
 * instead of searching.
 */
#include <LargeFilesKit/LargeFileFinder.h>
#include <LargeFilesKit/LargeFileRemover.h>

#include <CoreKit/LogRecorder.h>
#include <Support/TestHome.h>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;

struct LargeFileFinderTest : Test {
    TestHome home;
    LogRecorder log;
    // The lookup of the last opening is replaced by one that knows nothing, so results don't
    // depend on the machine.
    LargeFileFinder finder{.minimumSize = 8192, .lastOpened = [](auto&) { return std::nullopt; }};

    std::string file(const std::string& name, std::size_t bytes) { return home.write(name, std::string(bytes, 'x')); }
};

// Equal sizes are ordered by path: a.mov comes before b.mov though it was written later. The file
// of 100 bytes is under the minimum of 8192, and the one in Library is left out despite its size.
TEST_F(LargeFileFinderTest, ListsTheLargestFirstAndCountsLinksOnce) {
    const auto film = file("Movies/b.mov", 40'960), same = file("Movies/a.mov", 40'960);
    const auto plan = file("Documents/Plan.pdf", 81'920);
    const auto song = file("Music/Music/Media.localized/Music/Song.mp3", 12'288);
    file("Movies/small.mov", 100);
    file("Library/Caches/big", 81'920);
    std::filesystem::create_hard_link(plan, home / "Documents/Same plan.pdf");

    const auto scan = finder.find(home.path(), home.path());
    ASSERT_TRUE(scan);
    EXPECT_THAT(scan->files,
                ElementsAre(Field(&LargeFile::path, plan), Field(&LargeFile::path, home / "Documents/Same plan.pdf"),
                            Field(&LargeFile::path, same), Field(&LargeFile::path, film),
                            Field(&LargeFile::path, song)));
    // Both names of the plan are listed, but its 81,920 bytes count once.
    EXPECT_EQ(scan->totalAllocatedBytes, 81'920 + 2 * 40'960 + 12'288);
    EXPECT_EQ(scan->files.front().kind, LargeFileKind::documents);
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Scan done: found=5 ")));

    // One name of the plan remains after this, so its bytes stay in the total; just the song's
    // 12,288 go.
    const auto rest = scan->removing({plan, song});
    EXPECT_EQ(rest.files.size(), 3u);
    EXPECT_EQ(rest.totalAllocatedBytes, 81'920 + 2 * 40'960);
    EXPECT_FALSE(finder.find(home / "nowhere", home.path()));
}

TEST_F(LargeFileFinderTest, MovesOnlyWhatIsFreeAndTellsWhatStayed) {
    LargeFile free{.path = file("Movies/a.mov", 8192), .allocatedSize = 8192};
    free.fileID = mac::fileStatus(free.path)->fileID;
    free.dates.created = mac::fileStatus(free.path)->created;
    // Carries the file number of a.mov, so what lies at its path doesn't match the entry and must
    // be refused.
    LargeFile savedAnew{.path = file("Movies/new.mov", 8192), .fileID = free.fileID};
    LargeFile locked{.path = file("Movies/b.mov", 8192), .lock = AppDataLock::music};
    LargeFile elsewhere{.path = file("Pictures/c.png", 8192)};
    const LargeFileRemover remover{
        {DeletionScope::UserFiles{{home / "Movies"}, home.path()}, {}, home / "deletions.log"}};

    // The last argument makes this a dry run: no record and nothing moved.
    const auto planned = remover.remove({free, locked}, home / "Movies", true);
    EXPECT_EQ(planned.record, std::nullopt);
    EXPECT_TRUE(home.has("Movies/a.mov"));

    const auto removal = remover.remove({free, savedAnew, locked, elsewhere}, home / "Movies");
    ASSERT_TRUE(removal.record);
    EXPECT_THAT(removal.record->files, ElementsAre(Field(&TrashedItem::original, free.path)));
    EXPECT_THAT(removal.notMoved(),
                ElementsAre(TrashProblem{"new.mov", "changed since scan"}, Field(&TrashProblem::name, "c.png")));
    EXPECT_TRUE(home.has("Movies/b.mov"));
    EXPECT_TRUE(home.has("Pictures/c.png"));
    // Four files are passed in, but the locked one is dropped before counting and isn't listed as
    // a problem either: 3 requested, 1 trashed, 2 problems.
    EXPECT_THAT(home.read("deletions.log"), HasSubstr("LARGE-FILES 3 files from " + home / "Movies"));
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Remove done: dryRun=false requested=3 trashed=1 problems=2")));
}

/// As some archives leave them, and files without any date.
TEST_F(LargeFileFinderTest, MovesAFileOfTheFirstMomentOf1970) {
    const auto write = [&](std::size_t bytes) {
        const auto film = file("Movies/a.mov", bytes);
        std::filesystem::last_write_time(film, std::chrono::file_clock::from_sys(std::chrono::sys_seconds()));
    };
    write(8192);
    const auto scan = finder.find(home.path(), home.path());
    const LargeFileRemover remover{{DeletionScope::UserFiles{{home / "Movies"}, home.path()}, {}, std::nullopt}};
    write(12'288); // nothing tells it from another file that has got the number of the first
    EXPECT_THAT(remover.remove(scan->files, home / "Movies").notMoved(), SizeIs(1));
    // With the same date in each write, the size decides: 12,288 bytes were refused, the 8192 of
    // the search are accepted.
    write(8192);
    EXPECT_THAT(remover.remove(scan->files, home / "Movies").notMoved(), IsEmpty());
    EXPECT_FALSE(home.has("Movies/a.mov"));
}

} // namespace
} // namespace norvale
