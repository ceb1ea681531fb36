/*
 * Moves files and folders between two open folders while the disk misbehaves, and checks that no
 * content is lost and nothing at the new name is replaced. The program defines renameat2,
 * renameat, statx and fsetxattr itself, so such calls land here and are passed on to the kernel,
 * refused, or answered wrongly. Global switches and hooks decide which: a test sets them, calls
 * moveExclusively or moveByCopying, and then looks at the real folders. The fixture starts each
 * test with an old disk that has no exclusive moves. As the switches are shared, two tests cannot
 * run at once in one process.
 */
#include <Files/CopyingMove.h>
#include <Files/ErrorCodes.h>
#include <Files/ExclusiveRename.h>

#include <Support/TempFolder.h>
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <atomic>
#include <cstdio>
#include <fcntl.h>
#include <functional>
#include <map>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <sys/xattr.h>
#include <thread>
#include <unistd.h>

using namespace mac;
using namespace testing;

namespace {

/// A disk that knows only plain moves, and those of them that fail: counted from 1.
bool isOldDisk = false, isDoneAllTheSame = false;
// The plain moves from firstFailing up to, but not including, firstFailing + failingCount report
// the error in failure. With 1 and 2, moves 1 and 2 fail and move 3 answers truly; a failingCount
// of 0 lets none fail.
int firstFailing = 0, failingCount = 0, moves = 0, failure = ETIMEDOUT;
std::function<void()> whileFailing;
/// What has moved without an answer: some network disks go on to show the old name, too.
bool showsOldNames = false;
// Keyed by full path, not by descriptor, so that an entry is found again through another
// descriptor of the same folder.
std::map<std::string, struct statx> oldNames;
/// What else the disk tells of an entry, or an error.
std::function<int(int flags, struct statx&)> alsoTells;
/// What others do right before and right after an item is hidden.
std::function<void()> beforeHiding, afterHiding;

// Takes the folder's path from the link that /proc keeps for each open descriptor. The folder must
// therefore be open: read_symlink throws where there is no such link.
std::string pathIn(int folder, const char* name) {
    return std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(folder)).string() + "/" + name;
}

// Goes straight to the kernel, as systemRename does: a call to statx or renameat2 by name would
// end up in the replacements below and call itself without end.
int systemStatus(int folder, const char* name, int flags, unsigned mask, struct statx* status) {
    return static_cast<int>(::syscall(SYS_statx, folder, name, flags, mask, status));
}

int systemRename(int from, const char* name, int to, const char* newName, unsigned flags) {
    return static_cast<int>(::syscall(SYS_renameat2, from, name, to, newName, flags));
}

int failedWith(int error) {
    errno = error;
    return -1;
}

} // namespace

// In this program, these take the place of the system's own.
extern "C" int renameat2(int from, const char* name, int to, const char* newName, unsigned flags) noexcept {
    // EINVAL is also what Linux answers when a file system does not support a rename flag. Without
    // flags the call goes through even on the old disk.
    if (isOldDisk && flags != 0) return failedWith(EINVAL);
    const bool hides = *newName == '.';
    // A new name that begins with a dot is taken as the hiding of an item. The hook is emptied
    // before it runs, so it strikes once, at the first hiding, and not at later ones.
    if (hides && beforeHiding) std::exchange(beforeHiding, {})();
    const int done = systemRename(from, name, to, newName, flags);
    if (hides && afterHiding) std::exchange(afterHiding, {})();
    return done;
}
extern "C" int renameat(int from, const char* name, int to, const char* newName) noexcept {
    // Counts successful moves too, so a test can pick out a later step of a longer operation.
    ++moves;
    const bool fails = moves >= firstFailing && moves < firstFailing + failingCount;
    // The status has to be taken before the move below, while the old name still leads to the
    // item.
    if (fails && isDoneAllTheSame && showsOldNames)
        systemStatus(from, name, AT_SYMLINK_NOFOLLOW, STATX_BASIC_STATS, &oldNames[pathIn(from, name)]);
    if (fails && whileFailing) whileFailing();
    // A failing move is either carried out in secret or not tried at all; the result is dropped in
    // both cases. As there are no flags, the kernel replaces an existing file here, which is the
    // danger the tested code must avoid.
    const int done = !fails || isDoneAllTheSame ? systemRename(from, name, to, newName, 0) : 0;
    // errno is set last, because the hook and the real move may have changed it.
    return fails ? failedWith(failure) : done;
}
extern "C" int statx(int folder, const char* name, int flags, unsigned mask, struct statx* status) noexcept {
    // The kernel is asked first, so alsoTells sees a filled status. It may change that status in
    // place, or return an error number that turns success into failure.
    if (systemStatus(folder, name, flags, mask, status) == 0) {
        const int error = alsoTells ? alsoTells(flags, *status) : 0;
        return error == 0 ? 0 : failedWith(error);
    }
    // Only a name that is really gone is answered from memory. Other errors stay as they are, and
    // while nothing is remembered no path has to be worked out.
    const auto old = errno == ENOENT && !oldNames.empty() ? oldNames.find(pathIn(folder, name)) : oldNames.end();
    return old == oldNames.end() ? -1 : (*status = old->second, 0);
}
// An old disk keeps no extended attributes set through a descriptor. setxattr, which takes a path,
// is not replaced, so a test can still give its source file one.
extern "C" int fsetxattr(int file, const char* name, const void* value, std::size_t size, int flags) noexcept {
    return isOldDisk ? failedWith(ENOTSUP) : static_cast<int>(::syscall(SYS_fsetxattr, file, name, value, size, flags));
}

namespace {

// The switches outlive a test, and some hooks refer to its local variables, so the destructor has
// to empty them before the next test makes a move.
struct ExclusiveRename : Test {
    ExclusiveRename() { isOldDisk = true; }
    ~ExclusiveRename() override {
        isOldDisk = showsOldNames = false, failingCount = 0, failure = ETIMEDOUT, oldNames.clear();
        whileFailing = beforeHiding = {}, alsoTells = {};
    }

    // Sets the count of moves back to 0, so first is counted from this call on and a loop can use
    // it afresh in each round.
    void letFail(int first, int count, bool isDone) {
        firstFailing = first, failingCount = count, isDoneAllTheSame = isDone, moves = 0;
    }

    // Gathers the contents of both folders whatever the files are called, so a test can show that
    // each text lives on without knowing the name it was given.
    std::vector<std::string> texts() const {
        std::vector<std::string> texts;
        for (const std::string folder : {"from", "to"})
            for (const auto& name : *OpenedFolder::open(place / folder)->names())
                texts.push_back(place.read(folder + "/" + name));
        return texts;
    }

    // Has to stand before from and to: members are set up in this order, and both are opened
    // inside it.
    TempFolder place;
    OpenedFolder from = *OpenedFolder::open(place.makeFolder("from"));
    OpenedFolder to = *OpenedFolder::open(place.makeFolder("to"));
};

TEST_F(ExclusiveRename, WorksOnDisksThatKnowOnlyPlainMoves) {
    place.write("from/file", "text");
    place.write("from/folder/file", "text");
    place.write("to/taken", "old");
    const auto move = [&](const std::string& name, const std::string& newName) {
        return moveExclusively(from, name, to, newName);
    };
    EXPECT_TRUE(move("folder", "folder"));
    EXPECT_EQ(place.read("to/folder/file"), "text");
    // One name is taken by a file, the other by the folder that was just moved; either must stop
    // the move.
    for (const auto* taken : {"taken", "folder"})
        EXPECT_EQ(move("file", taken), std::unexpected(ErrorCode::fileExists)) << taken;
    EXPECT_EQ(move("missing", "new"), std::unexpected(ErrorCode::noSuchFile));
    // The same file was refused twice above, so this also shows that it stayed under its old name.
    EXPECT_TRUE(move("file", "file"));
    EXPECT_EQ(place.read("to/file"), "text");
    EXPECT_EQ(place.read("to/taken"), "old");
    // No helper entry may be left behind by the three failed moves or the two that worked.
    EXPECT_THAT(*to.names(), UnorderedElementsAre("taken", "folder", "file"));
}

/// A network disk may do a move or not, and the answer is lost either way.
TEST_F(ExclusiveRename, LosesNothingWithTheAnswer) {
    // Each pair is the error reported and whether the move was done all the same. Only a timeout
    // leaves that open, so it comes in both forms. With two ways to move, two items and five
    // positions this makes 2 * 2 * 5 * 6 = 120 rounds.
    constexpr std::pair<int, bool> answers[] = {{EPERM, false},  {ENOSPC, false},    {ENOTSUP, false},
                                                {ENOSYS, false}, {ETIMEDOUT, false}, {ETIMEDOUT, true}};
    for (const auto move : {moveExclusively, moveByCopying})
        for (const std::string file : {"file", "folder/file"})
            for (int first = 1; first <= 5; ++first)
                for (const auto& [error, isDone] : answers) {
                    SCOPED_TRACE(fmt::format("{} {} {} {} {}", move == moveByCopying, file, first, error, isDone));
                    failure = error;
                    // The top item is what moves: "folder/file" gives "folder". In "file" there is
                    // no slash, find returns npos, and substr keeps the whole name.
                    const auto name = file.substr(0, file.find('/'));
                    const auto written = place.write("from/" + file, "text");
                    ::setxattr(written.c_str(), "user.note", "x", 1, 0); // more than such a disk can keep
                    // If a round makes fewer plain moves than first, none of them fails and the
                    // move has to succeed.
                    letFail(first, 1, isDone);
                    const bool hasMoved = move(from, name, to, name, nullptr).has_value();
                    EXPECT_EQ(place.read((hasMoved ? "to/" : "from/") + file), "text");
                    EXPECT_EQ(hasMoved, !place.has("from/" + name)) << "its old name is free";
                    // At the last step, the disk may yet do what it was asked: then the copy is the only one.
                    const bool mayYetGo = move == moveByCopying && first == 2 && error == ETIMEDOUT;
                    // This is an equality, so it also forbids leftovers: after a plain refusal
                    // such as ENOSPC, nothing may stay at the new name.
                    EXPECT_EQ(hasMoved || mayYetGo, place.has("to/" + name)) << "its new name is free for the next try";
                    for (const auto* folder : {"from", "to"})
                        std::filesystem::remove_all(place / folder), place.makeFolder(folder);
                    // The folders were removed and made anew, and the old descriptors still belong
                    // to the removed ones.
                    from = *OpenedFolder::open(place / "from"), to = *OpenedFolder::open(place / "to");
                }
}

// After a move that was done but reported as failed, statx goes on finding the old name. The old
// name alone is then no proof that the item is still there.
TEST_F(ExclusiveRename, LosesNothingWhereTheOldNameIsStillShown) {
    showsOldNames = true;
    for (const auto move : {moveExclusively, moveByCopying})
        for (int first = 1; first <= 3; ++first) {
            // Each round has a name of its own, such as "1" and "1copied", because oldNames is
            // kept until the test ends and would answer for an earlier round.
            const auto name = std::to_string(first) + (move == moveByCopying ? "copied" : "");
            place.write("from/" + name, "text");
            letFail(first, 1, true);
            EXPECT_TRUE(move(from, name, to, name, nullptr)) << name;
            EXPECT_TRUE(place.has("to/" + name)) << name;
        }
}

/// The answer is lost, and another computer has taken the name: perhaps for the very same app.
TEST_F(ExclusiveRename, TakesNobodyElsesItemForItsOwn) {
    // The dates are set after the file is written, as creating an entry changes the date of its
    // folder.
    const auto write = [&](const std::string& app, const std::string& text, std::time_t date) {
        place.write(app + "/file", text);
        const timespec dates[] = {{date, 0}, {date, 0}};
        ::utimensat(AT_FDCWD, (place / app).c_str(), dates, 0);
    };
    write("from/app", "text", 1);
    // The source has date 1. A stranger with date 2 can be told apart by its date; in the last
    // round both dates are equal, so something else has to tell them apart.
    for (const auto& [move, date] : {std::pair(&moveExclusively, 2), {&moveByCopying, 2}, {&moveByCopying, 1}}) {
        letFail(1, 1, false);
        // Runs inside the failing move, so the stranger is already there when the tested code
        // learns of the error and looks at the new name.
        whileFailing = [&] { write("to/app", "other", date); };
        EXPECT_FALSE(move(from, "app", to, "app", nullptr));
        EXPECT_EQ(place.read("from/app/file"), "text");
        EXPECT_EQ(place.read("to/app/file"), "other");
        std::filesystem::remove_all(place / "to/app");
    }
}

TEST_F(ExclusiveRename, TwoProgramsReplaceNothingOfEachOther) {
    constexpr int count = 300;
    for (int i = 0; i < count; ++i)
        for (const std::string source : {"from/", "other/"})
            place.write(source + std::to_string(i), "text");
    // Ordinary memory is copied by fork, so the counters need a shared mapping for each process to
    // see the other's turn. The kernel hands it out filled with zeros, which is where both
    // counters begin.
    auto* turns = static_cast<std::atomic<int>*>(
        ::mmap(nullptr, 2 * sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    const pid_t child = ::fork();
    const int own = child == 0, other = 1 - own;
    const auto source = *OpenedFolder::open(place / (own ? "other" : "from"));
    for (int i = 0; i < count; ++i) {
        // Announces round i by storing i + 1, then waits until the other's counter is above i. In
        // round 0 both go on as soon as both counters are at least 1.
        turns[own] = i + 1;
        while (turns[other] <= i) // so that both begin at once
            std::this_thread::yield();
        (void)moveExclusively(source, std::to_string(i), to, std::to_string(i));
    }
    // Leaves without running destructors or the rest of the tests, which belong to the parent
    // alone.
    if (child == 0) ::_exit(0);
    ::waitpid(child, nullptr, 0);
    // Each of the 300 names must have exactly one winner. Of the 600 files, 300 have then arrived
    // and the 300 losers still lie in their source folders.
    EXPECT_EQ(to.names()->size(), count);
    EXPECT_EQ(from.names()->size() + OpenedFolder::open(place / "other")->names()->size(), count);
}

TEST_F(ExclusiveRename, RemovesNothingThatTookTheNameOfWhatItCopied) {
    isOldDisk = false;
    place.write("from/item", "first");
    const auto exchange = [&](const std::string& item, const std::string& newName, const std::string& text) {
        std::filesystem::rename(place / item, place / newName);
        place.write(item, text);
    };
    // Once the copy is made and the original is about to be hidden, both names are given to
    // strangers.
    beforeHiding = [&] {
        exchange("from/item", "from/moved", "second");
        exchange("to/item", "to/moved", "other");
    };
    // By now "second" must be out of the way, or this write would go over it.
    afterHiding = [&] { place.write("from/item", "third"); };
    EXPECT_EQ(moveByCopying(from, "item", to, "item", nullptr), std::unexpected(ErrorCode::noSuchFile));
    // The two "first" are the original and its copy, both renamed to "moved". The other three
    // belong to others and must live on under some name.
    EXPECT_THAT(texts(), UnorderedElementsAre("first", "first", "second", "third", "other"));
}

TEST_F(ExclusiveRename, RemovesNothingThatItHasNotCopied) {
    isOldDisk = false;
    place.write("from/aside", "first");
    place.write("from/item", "second");
    // Holds the item called "aside" and hands it to the move of "item". The hook then gives it
    // that name, so at the moment of hiding the name fits the held item, though it led to "second"
    // when the move began.
    const auto first = *from.hold("aside");
    beforeHiding = [&] {
        std::filesystem::rename(place / "from/item", place / "from/moved");
        std::filesystem::rename(place / "from/aside", place / "from/item");
    };
    EXPECT_FALSE(moveByCopying(from, "item", to, "item", &first));
    // Each text is expected once: both items are kept, and no copy stays behind.
    EXPECT_THAT(texts(), UnorderedElementsAre("first", "second"));
}

TEST_F(ExclusiveRename, RemovesNothingThatWasSavedRightBeforeItIsHidden) {
    isOldDisk = false;
    // In the second round the saved file lies one level below the item that is hidden, so looking
    // at that item alone may not be enough.
    for (const std::string file : {"file", "folder/file"}) {
        place.write("from/" + file, "text");
        beforeHiding = [&] { place.write("from/" + file, "more text"); };
        const auto name = file.substr(0, file.find('/'));
        EXPECT_EQ(moveByCopying(from, name, to, name, nullptr), std::unexpected(ErrorCode::busy)) << file;
        EXPECT_EQ(place.read("from/" + file), "more text");
        EXPECT_THAT(*to.names(), IsEmpty());
    }
}

TEST_F(ExclusiveRename, RemovesNothingThatWasSavedTwiceWithOneDate) {
    isOldDisk = false;
    // All in nanoseconds: dates in steps of two seconds, as some disks keep them, and in steps of
    // a hundredth of a second.
    constexpr std::int64_t second = 1'000'000'000, disk = 2 * second, kernel = second / 100;
    for (const std::int64_t step : {disk, kernel}) {
        alsoTells = [=](int, struct statx& status) {
            for (auto* date : {&status.stx_mtime, &status.stx_ctime}) {
                // Rounds down to a whole step. With the two-second step, 5.3 seconds become
                // 5,300,000,000 / 2,000,000,000 = 2 steps, which is 4 seconds.
                const std::int64_t time = (date->tv_sec * second + date->tv_nsec) / step * step;
                *date = {.tv_sec = time / second, .tv_nsec = std::uint32_t(time % second)};
            }
            return 0;
        };
        place.write("from/file", "text");
        // "next" is as long as "text", so the size does not give the change away, and the rounded
        // dates may not either.
        beforeHiding = [&] { place.write("from/file", "next"); };
        EXPECT_EQ(moveByCopying(from, "file", to, "file", nullptr), std::unexpected(ErrorCode::busy)) << step;
        EXPECT_EQ(place.read("from/file"), "next") << step;
    }
}

TEST_F(ExclusiveRename, RemovesNothingThatAnotherComputerHasSaved) {
    isOldDisk = false;
    std::map<std::uint64_t, struct statx> remembered;
    alsoTells = [&](int flags, struct statx& status) {
        // try_emplace keeps the first status seen for an inode. A look without AT_STATX_FORCE_SYNC
        // gets that stale one, as from a network disk's cache; only a forced look shows the new
        // size.
        const auto& first = remembered.try_emplace(status.stx_ino, status).first->second;
        if ((flags & AT_STATX_FORCE_SYNC) == 0) status = first;
        return 0;
    };
    place.write("from/file", "text");
    beforeHiding = [&] { place.write("from/file", "more text"); };
    EXPECT_EQ(moveByCopying(from, "file", to, "file", nullptr), std::unexpected(ErrorCode::busy));
    EXPECT_EQ(place.read("from/file"), "more text");
}

TEST_F(ExclusiveRename, RemovesNothingThatCannotBeLookedAtOnceItIsHidden) {
    isOldDisk = false;
    place.write("from/folder/file", "text");
    // The file is changed first and then closed to view, so the change cannot be seen. Not knowing
    // has to count as busy, and the item must get its old name back.
    beforeHiding = [&] {
        place.write("from/folder/file", "more text");
        alsoTells = [](int, struct statx& status) { return S_ISREG(status.stx_mode) ? EACCES : 0; };
    };
    EXPECT_EQ(moveByCopying(from, "folder", to, "folder", nullptr), std::unexpected(ErrorCode::busy));
    EXPECT_EQ(place.read("from/folder/file"), "more text");
}

/// A layered disk gives a folder that it moves another size.
TEST_F(ExclusiveRename, CopiesFoldersWhoseSizeChangesWithTheirName) {
    isOldDisk = false;
    place.write("from/folder/file", "text");
    // From the hiding on, each look at a folder adds 1 to its size, so no two looks agree. The
    // move must succeed nonetheless.
    beforeHiding = [] {
        alsoTells = [](int, struct statx& status) { return S_ISDIR(status.stx_mode) ? (++status.stx_size, 0) : 0; };
    };
    EXPECT_TRUE(moveByCopying(from, "folder", to, "folder", nullptr));
    EXPECT_FALSE(place.has("from/folder"));
}

TEST_F(ExclusiveRename, FindsWhatHasArrivedWhenSeveralAnswersAreLost) {
    for (const std::string name : {"file", "folder"}) {
        place.write(name == "file" ? "from/file" : "from/folder/file", "text");
        // The first two plain moves are carried out but answered with a timeout, so trying again
        // after the first cannot settle the matter.
        letFail(1, 2, true);
        EXPECT_TRUE(moveExclusively(from, name, to, name)) << name;
        EXPECT_TRUE(place.has("to/" + name));
    }
    EXPECT_THAT(*to.names(), UnorderedElementsAre("file", "folder"));
}

} // namespace
