/*
 * Moves real files into a .Trash below a temporary home and puts them back, checking the records
 * that link both ways. The fixture's trash() runs files through a TrashTally and the deleter and
 * gives the resulting TrashRecord, whose files then go to the restorer or are first changed by
 * hand to play a later state of the disk. The restorer's log lines gather in notes. The UserTrash
 * and FileStamp tests at the end use no fixture and make their own folder.
 */
#include <SafeDelete/BirthDate.h>
#include <SafeDelete/FileStamp.h>
#include <SafeDelete/PutBack.h>
#include <SafeDelete/TrashRestorer.h>
#include <SafeDelete/TrashTally.h>
#include <SafeDelete/UserFileRules.h>
#include <SafeDelete/UserTrash.h>

#include <Files/Trash.h>
#include <SafeDelete/Log.h>

#include "Support/TempFolder.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace norvale;
using testing::ElementsAre;
using testing::IsEmpty;

namespace fs = std::filesystem;

namespace {

class TrashTest : public testing::Test {
protected:
    TrashTest() {
        // The temporary home goes in as the home folder, so files land in its .Trash and not in
        // that of the user who runs the tests.
        deleter.trash = [this](const mac::OpenedItem& item) { return mac::moveToTrash(item, home.path()); };
    }

    // Writes one byte per name and gives 1 as the size, so a record's total equals its number of
    // files. value() throws when nothing was moved.
    TrashRecord trash(std::vector<std::string> names) {
        TrashTally tally;
        std::vector<TrashTally::File> files;
        for (const auto& name : names)
            files.push_back({home.write(name, "x"), 1});
        tally.moveToTrash(files, home.path(), false, deleter);
        return tally.finish(false, static_cast<std::int64_t>(names.size())).record.value();
    }

    // Must stay first: the deleter and the restorer below are built from its path.
    TempFolder home;
    SafeDeleter deleter{DeletionScope::UserFiles{{home.path()}, home.path()}, {}, std::nullopt};
    std::vector<std::string> notes;
    TrashRestorer restorer{home.path(), UserFileRules::canRemove, Log::deletion,
                           [this](std::string_view line) { notes.emplace_back(line); }};
};

} // namespace

TEST_F(TrashTest, putsBackWhatItMoved) {
    // Both files are called "one". The first keeps that name in the trash, as the log line below
    // shows, and the second has to get another.
    auto record = trash({"a/one", "b/one"});
    EXPECT_EQ(record.availability(), TrashRecord::Availability::inTrash);
    EXPECT_EQ(record.totalBytes(), 2);
    EXPECT_FALSE(home.has("a/one"));

    auto report = restorer.putBack({record.files[0]});
    EXPECT_THAT(report.restored, ElementsAre(record.files[0]));
    EXPECT_TRUE(home.has("a/one"));
    EXPECT_THAT(notes, ElementsAre("PUT-BACK " + home.path() + "/a/one FROM " + home.path() + "/.Trash/one"));
    EXPECT_EQ(record.availability(), TrashRecord::Availability::partial);
    auto rest = record.removing(report.restored);
    ASSERT_TRUE(rest);
    EXPECT_THAT(rest->files, ElementsAre(record.files[1]));
    EXPECT_EQ(rest->removing(record.files), std::nullopt);
}

// Places are checked for the whole list before anything moves, so "fine" stays in the trash
// although nothing stands in its own way.
TEST_F(TrashTest, oneBlockedItemKeepsAllInTheTrash) {
    auto record = trash({"fine", "taken", "folder/lost", "moved"});
    home.write("taken", "new");
    fs::remove_all(home / "folder");
    home.makeFolder(".Trash/sub");
    fs::rename(home / ".Trash/moved", home / ".Trash/sub/moved");
    // The record knows the new path, yet the item is blocked: what lies in a subfolder of the
    // trash doesn't count as being in it.
    record.files[3].trashed = home / ".Trash/sub/moved";
    record.files.push_back({home / "Library/x", home / ".Trash/fine", 1});
    // With the folder there, the block on "x" comes from the rule about places and not from a
    // missing folder.
    home.makeFolder("Library");

    auto report = restorer.putBack(record.files);
    EXPECT_THAT(report.blocked,
                ElementsAre("Something named “taken” is already in its original place.",
                            "The original folder of “lost” no longer exists.", "“moved” is no longer in the Trash.",
                            "“x” can't be put back to its original place."));
    EXPECT_THAT(report.restored, IsEmpty());
    EXPECT_TRUE(home.has(".Trash/fine"));
    EXPECT_EQ(home.read("taken"), "new");
}

/// A put back moved two of three files, then the program was killed.
TEST_F(TrashTest, aRecordLosesWhatIsBackAlready) {
    auto record = trash({"back", "kept", "folder/emptied"});
    EXPECT_EQ(record.removingReturned(), record);
    fs::rename(record.files[0].trashed, record.files[0].original);
    // This file is now in neither place. It wasn't put back, so the record keeps it, unlike the
    // first.
    fs::remove(record.files[2].trashed);
    auto rest = record.removingReturned();
    ASSERT_TRUE(rest);
    EXPECT_THAT(rest->files, ElementsAre(record.files[1], record.files[2]));

    fs::rename(record.files[1].trashed, record.files[1].original);
    record.files.pop_back();
    EXPECT_EQ(record.removingReturned(), std::nullopt);
}

TEST_F(TrashTest, aLaterFileOfTheSameNameStaysInTheTrash) {
    auto earlier = trash({"films/a.mov"});
    // The birth date ties the record to one file, where the path alone would fit any later file of
    // that name.
    earlier.files[0].birth = birthDate(earlier.files[0].trashed);
    EXPECT_EQ(earlier.availability(), TrashRecord::Availability::inTrash);
    --earlier.files[0].birth.value(); // what is made within a few milliseconds may have one date
    fs::remove(earlier.files[0].trashed);
    auto later = trash({"clips/a.mov"});
    ASSERT_EQ(later.files[0].trashed, earlier.files[0].trashed);

    EXPECT_EQ(earlier.availability(), TrashRecord::Availability::gone);
    EXPECT_THAT(restorer.putBack(earlier.files).blocked, ElementsAre("“a.mov” is no longer in the Trash."));
    EXPECT_THAT(restorer.putBack(later.files).restored, ElementsAre(later.files[0]));
}

TEST_F(TrashTest, filesOnADiskThatIsNotConnectedAreNotGone) {
    auto record = trash({"here"});
    // The original exists and the trashed path doesn't, which would otherwise look like a file
    // already put back. Since its disk is away, the record keeps it.
    record.files.push_back({home.write("there", "x"), "/Volumes/Not There/.Trashes/501/there", 1});
    using Availability = TrashRecord::Availability;
    EXPECT_EQ(record.availability(), Availability(Availability::diskMissing, "Not There"));
    EXPECT_EQ(record.removingReturned(), record);
    EXPECT_THAT(restorer.putBack(record.files).blocked, ElementsAre("The disk “Not There” isn't connected."));
}

TEST_F(TrashTest, neverReplacesWhenPuttingBack) {
    auto record = trash({"a", "b"});
    // Both items now want one free place, so both pass the check made beforehand. The second fails
    // in the move itself, after the first has taken the place.
    record.files[1].original = record.files[0].original;
    auto report = restorer.putBack(record.files);
    EXPECT_EQ(report.restored.size(), 1u);
    EXPECT_THAT(report.failed, ElementsAre(TrashRestoreReport::Failure{"a", "File exists"}));
    EXPECT_TRUE(home.has(".Trash/b"));
}

TEST_F(TrashTest, aLinkOpensNoWayAroundTheRule) {
    auto record = trash({"folder/a"});
    home.makeFolder("Library/LaunchAgents");
    fs::remove_all(home / "folder");
    fs::create_directory_symlink(home / "Library", home / "link");
    // The text of this path doesn't begin with the Library folder, but its link leads there. The
    // rule must therefore see the resolved path.
    PutBackItem item{home / "link/LaunchAgents/a", record.files[0].trashed};
    auto trash = *UserTrash::holding(item.trashed, home.path(), ::getuid());
    auto isOutsideLibrary = [&](const std::string& path) { return !path.starts_with(home / "Library"); };
    EXPECT_EQ(PutBack::problem(item, trash, isOutsideLibrary), PutBackProblem::notAllowed);
    EXPECT_EQ(PutBack::restore(item, trash, isOutsideLibrary), "Operation not permitted");
    // The same item moves once the rule allows it, so nothing else had held it back.
    EXPECT_EQ(PutBack::restore(item, trash, [](const std::string&) { return true; }), std::nullopt);
}

TEST_F(TrashTest, tallyCountsWhatStayed) {
    home.write("one", "x");
    home.write("Library/two", "x");
    home.write("three", "x");
    int asked = 0;
    // The third question is answered with yes, which leaves "three" where it is.
    deleter.isCancelled = [&] { return ++asked == 3; };
    TrashTally tally;
    tally.triedCount = 3;
    auto handled = tally.moveToTrash({{home / "one", 5}, {home / "Library/two", 6}, {home / "three", 7}}, home.path(),
                                     false, deleter);
    EXPECT_THAT(handled, ElementsAre(home / "one"));
    // Of four files, one moved and one was refused, so 4 - 2 = 2 count as not tried.
    auto removal = tally.finish(false, 4);
    EXPECT_THAT(removal.problems, ElementsAre(TrashProblem{"two", "protected location"}));
    EXPECT_THAT(removal.record->files, ElementsAre(TrashedItem{home / "one", home / ".Trash/one", 5}));
    EXPECT_EQ(removal.notTriedCount, 2);
    // Without a moved file there is no record at all, not an empty one.
    EXPECT_EQ(TrashTally().finish(true, 0).record, std::nullopt);
}

TEST(UserTrash, isOnlyARealFolderOfItsUser) {
    EXPECT_EQ(UserTrash::of(0), std::nullopt);
    EXPECT_EQ(UserTrash::of(4'000'000'000), std::nullopt);

    TempFolder home;
    auto holds = [&](std::uint32_t uid) { return UserTrash::holding(home / ".Trash/a", home.path(), uid).has_value(); };
    EXPECT_FALSE(holds(::getuid()));
    home.makeFolder("other");
    // The link leads to a real folder of the right user, so being a link is the sole reason to
    // refuse it.
    fs::create_directory_symlink("other", home / ".Trash");
    EXPECT_FALSE(holds(::getuid()));
    // 62 is ELOOP on macOS. The file must stay where it was, as it is used again below.
    EXPECT_EQ((UserTrash{home / ".Trash"}.moveIn(home.write("file", "x"))), std::unexpected(62)) << "a link is refused";
    fs::remove(home / ".Trash");
    home.makeFolder(".Trash/sub");
    EXPECT_TRUE(holds(::getuid()));
    EXPECT_FALSE(holds(::getuid() + 1));
    // 1 is EPERM: the folder exists but belongs to another user than the one given.
    EXPECT_EQ((UserTrash{home / ".Trash", ::getuid() + 1}.moveIn(home / "file")), std::unexpected(1));
    EXPECT_FALSE(UserTrash::holding(home / ".Trash/sub/a", home.path(), ::getuid()));
}

TEST(UserTrash, neverReplacesWhenMovingIn) {
    TempFolder home;
    home.makeFolder(".Trash");
    UserTrash trash{home / ".Trash"};
    home.write("archive.tar.gz", "1");
    EXPECT_EQ(trash.moveIn(home / "archive.tar.gz"), home / ".Trash/archive.tar.gz");
    home.write("archive.tar.gz", "2");
    auto second = trash.moveIn(home / "archive.tar.gz");
    ASSERT_TRUE(second);
    // The time goes before the last extension only, so ".tar" counts as part of the name.
    EXPECT_THAT(*second, testing::MatchesRegex(".*/archive.tar [0-9][0-9]-[0-9][0-9]-[0-9][0-9]-[0-9][0-9][0-9].gz"));
    EXPECT_EQ(home.read(".Trash/archive.tar.gz"), "1");

    // "é" has two bytes, the second of which doesn't fit.
    std::string longName = std::string(232, 'a') + "éééé" + ".pdf";
    auto shortened = UserTrash::candidateNames("/x/" + longName);
    EXPECT_EQ(shortened[0], longName);
    // The name has 232 + 8 + 4 = 244 bytes and the addition 16, five too many. Cutting five bytes
    // would split an "é", so six go and 254 remain.
    EXPECT_THAT(shortened[20], testing::MatchesRegex("a{232}é [0-9-]+ 20.pdf"));
    EXPECT_LE(shortened[20].size(), 255u);
    // What follows the dot is far too long to be kept as an extension. The cut has to come from
    // there, and with one-byte letters it fills the 255 bytes exactly.
    EXPECT_EQ(UserTrash::candidateNames("/x/Mr. " + std::string(248, 'a'))[20].size(), 255u);

    auto names = UserTrash::candidateNames("/x/Folder");
    // The plain name comes first, then the one with the time, then numbered ones up to 20.
    ASSERT_EQ(names.size(), 21u);
    EXPECT_EQ(names[0], "Folder");
    EXPECT_EQ(names[20], names[1] + " 20");
}

TEST(FileStamp, tellsChangedFiles) {
    TempFolder folder;
    auto file = folder.write("a", "x");
    auto stamp = FileStamp::of(file);
    ASSERT_TRUE(stamp);
    // A new hard link changes the link count and the change time of the file, so the stamp can't
    // rest on these.
    fs::create_hard_link(file, folder / "b");
    EXPECT_EQ(FileStamp::of(folder / "b"), stamp);
    fs::create_symlink("a", folder / "link");
    EXPECT_EQ(FileStamp::of(folder / "link"), std::nullopt);
    EXPECT_EQ(FileStamp::of(folder.path()), std::nullopt);
    // Leaves the access time alone and sets the modification time to 1000 seconds and 5
    // nanoseconds.
    timespec times[] = {{0, UTIME_OMIT}, {1000, 5}};
    ::utimensat(AT_FDCWD, file.c_str(), times, 0);
    EXPECT_NE(FileStamp::of(file), stamp);
    EXPECT_EQ(FileStamp::of(file)->nanoseconds, 5);
}
