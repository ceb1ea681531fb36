/*
 * Moves files and folders by copying them and removing the original, and checks what is left on
 * both sides when that works and when it fails. The functions dup, syncfs, fallocate and close are
 * defined here in place of the system's, so that a test can make them fail or run code in the
 * middle of a move. They are steered by the globals below, which tests have to reset, since these
 * outlive a test.
 */
#include <Files/Attributes.h>
#include <Files/CopyingMove.h>
#include <Files/ErrorCodes.h>
#include <Files/HeldFolder.h>

#include <Support/TempFolder.h>
#include <gmock/gmock.h>

#include <fcntl.h>
#include <functional>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

using namespace mac;
using namespace testing;

namespace {

namespace fs = std::filesystem;

/// Of a network disk that is full: only closing a file tells it.
bool isFull = false;
int lastOpened = -1;
int errorOfReserving = 0;
std::function<void()> whileCopying, whileWriting;

} // namespace

// In this program, these take the place of the system's own.
extern "C" int dup(int file) noexcept {
    // The hook is emptied before it runs, so it runs once, even if it comes to dup() itself.
    if (whileCopying) std::exchange(whileCopying, {})();
    return lastOpened = static_cast<int>(::syscall(SYS_dup, file));
}
extern "C" int syncfs(int) noexcept {
    // Nothing is flushed here. The hook stays set and runs at each call, so it has to cope with
    // several.
    if (whileWriting) whileWriting();
    return 0;
}
extern "C" int fallocate(int file, int mode, off_t start, off_t size) {
    if (errorOfReserving != 0) return errno = errorOfReserving, -1;
    return static_cast<int>(::syscall(SYS_fallocate, file, mode, start, size));
}
extern "C" int close(int file) {
    const auto closed = static_cast<int>(::syscall(SYS_close, file));
    // The descriptor is closed in any case; the error is for the last one that dup() gave out.
    return isFull && file == lastOpened ? (errno = EIO, -1) : closed;
}

namespace {

struct CopyingMove : Test {
    // The hooks refer to local variables of their test and must not be called after it.
    ~CopyingMove() override { whileWriting = {}; }

    // Declared first, because the two folders are opened inside it; they are also closed before it
    // goes.
    TempFolder disk;
    OpenedFolder from = *OpenedFolder::open(disk.makeFolder("from"));
    OpenedFolder to = *OpenedFolder::open(disk.makeFolder("to"));

    auto facts(const std::string& name) const {
        auto status = *fileStatus(disk / name);
        // The copying itself reads the folders, and how much room a folder takes is up to the file
        // system.
        if (status.isFolder()) status.accessed = {}, status.allocatedSize = 0; // reading it changes them
        return std::tuple(status.kind, status.permissions, status.size, status.allocatedSize, status.linkCount,
                          status.modified, status.accessed, status.flags);
    }
};

TEST_F(CopyingMove, TakesEverythingAlong) {
    const std::string inside[] = {"", "/locked", "/locked/file", "/locked/same file", "/link", "/sparse"};
    disk.write("from/app/locked/file", "text");
    fs::create_hard_link(disk / "from/app/locked/file", disk / "from/app/locked/same file");
    fs::create_symlink("nowhere", disk / "from/app/link");
    disk.write("from/app/sparse", "x");
    // One byte of data and a long hole. The allocated size is among the facts, so a copy that
    // fills the hole with zeros would fail.
    fs::resize_file(disk / "from/app/sparse", 50'000'000);
    ASSERT_TRUE(setExtraAttributes(disk / "from/app/sparse", {.flags = FileFlags::hidden}));
    fs::permissions(disk / "from/app/locked/file", fs::perms(0640));
    // Comes after the files inside, as nothing can be added to the folder from here on.
    fs::permissions(disk / "from/app/locked", fs::perms(0555));
    const timespec dates[] = {{1'500'000'000, 5}, {1'400'000'000, 7}};
    std::vector<decltype(facts(""))> before;
    // The dates go on the link itself, not on its target. The access date is read back too, so
    // copying a file must not leave a trace in it.
    for (const auto& name : inside) {
        ::utimensat(AT_FDCWD, (disk / "from/app" + name).c_str(), dates, AT_SYMLINK_NOFOLLOW);
        before.push_back(facts("from/app" + name));
    }

    ASSERT_TRUE(moveByCopying(from, "app", to, "app 2", nullptr));
    for (std::size_t i = 0; i < before.size(); ++i)
        EXPECT_EQ(facts("to/app 2" + inside[i]), before[i]) << inside[i];
    EXPECT_EQ(disk.read("to/app 2/locked/file"), "text");
    EXPECT_EQ(fs::read_symlink(disk / "to/app 2/link"), "nowhere");
    EXPECT_THAT(*from.names(), IsEmpty());
    EXPECT_THAT(*to.names(), ElementsAre("app 2"));
    // What is in a folder without write permission cannot be deleted, so the clean-up needs this.
    fs::permissions(disk / "to/app 2/locked", fs::perms(0755));
}

TEST_F(CopyingMove, GoesOnWhereADiskCannotReserveRoom) {
    disk.write("from/file", "text");
    // A disk that is really full ends the move. One that cannot reserve room at all, as in the
    // second try, may still have enough of it.
    errorOfReserving = ENOSPC;
    EXPECT_EQ(moveByCopying(from, "file", to, "file", nullptr), std::unexpected(ErrorCode::noSpace));
    errorOfReserving = EOPNOTSUPP;
    EXPECT_TRUE(moveByCopying(from, "file", to, "file", nullptr));
    errorOfReserving = 0;
    EXPECT_EQ(disk.read("to/file"), "text");
}

TEST_F(CopyingMove, HoldsWhatIsThereWhileItCopies) {
    disk.write("from/file", "text");
    std::vector<std::expected<HeldFolder, int>> holds;
    // Runs in the middle of the copying and tries to hold whatever is in the target folder by
    // then: one entry, which the move already holds itself.
    whileCopying = [&] {
        for (const auto& name : *to.names())
            holds.push_back(HeldFolder::hold(to, name));
    };
    EXPECT_TRUE(moveByCopying(from, "file", to, "file", nullptr));
    ASSERT_THAT(holds, SizeIs(1));
    EXPECT_EQ(holds[0], std::unexpected(ErrorCode::wouldBlock));
}

/// Of a stick that is pulled out, only what was written is left.
TEST_F(CopyingMove, WritesTheCopyUnderItsNameBeforeTheOriginalGoes) {
    disk.write("from/file", "text");
    std::vector<std::string> written;
    whileWriting = [&] {
        // Overwritten at each call, so the names at the last one are what counts.
        written = *to.names();
        EXPECT_TRUE(disk.has("from/file"));
    };
    EXPECT_TRUE(moveByCopying(from, "file", to, "file", nullptr));
    EXPECT_THAT(written, Contains("file"));
}

/// Some servers put a folder of their own into each new one.
TEST_F(CopyingMove, ArrivesWhateverElseIsInItsHiddenFolder) {
    disk.write("from/file", "text");
    whileWriting = [&] {
        for (const auto& name : *to.names())
            if (name.starts_with('.')) disk.makeFolder("to/" + name + "/index");
    };
    EXPECT_TRUE(moveByCopying(from, "file", to, "file", nullptr));
    EXPECT_THAT(*to.names(), ElementsAre("file"));
}

TEST_F(CopyingMove, LeavesWhatChangesUpToTheLastMoment) {
    disk.write("from/file", "text");
    whileWriting = [&] {
        // Waits until the copy has its final name, the latest moment for a change. The move must
        // notice it, take the copy away again and keep the newer original.
        if (disk.has("to/file")) disk.write("from/file", "more text");
    };
    EXPECT_EQ(moveByCopying(from, "file", to, "file", nullptr), std::unexpected(ErrorCode::busy));
    EXPECT_EQ(disk.read("from/file"), "more text");
    EXPECT_THAT(*to.names(), IsEmpty());
}

TEST_F(CopyingMove, LeavesTheOriginalAndNoHalfCopyWhenItFails) {
    disk.write("from/app/a file", "text");
    ::mkfifo((disk / "from/app/pipe").c_str(), 0600);
    disk.write("to/taken", "old");
    // A pipe cannot be copied, so the whole folder stays, with the file beside the pipe.
    EXPECT_EQ(moveByCopying(from, "app", to, "app", nullptr), std::unexpected(ErrorCode::notSupported));
    EXPECT_EQ(moveByCopying(from, "app", to, "taken", nullptr), std::unexpected(ErrorCode::fileExists));
    EXPECT_EQ(moveByCopying(from, "missing", to, "app", nullptr), std::unexpected(ErrorCode::noSuchFile));
    disk.write("from/file", "text");
    // Writing succeeds and closing fails, so a move that ignores the result of close() would
    // delete the original here.
    isFull = true;
    EXPECT_EQ(moveByCopying(from, "file", to, "file", nullptr), std::unexpected(ErrorCode::inputOutput));
    isFull = false;
    EXPECT_EQ(disk.read("from/file"), "text");
    EXPECT_EQ(disk.read("from/app/a file"), "text");
    EXPECT_THAT(*from.names(), UnorderedElementsAre("app", "file"));
    // After four failures there is neither a partial copy nor a hidden folder beside the old file.
    EXPECT_THAT(*to.names(), ElementsAre("taken"));
}

} // namespace
