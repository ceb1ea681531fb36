#include <Files/CopyingMove.h>
#include <Files/ErrorCodes.h>
#include <Files/ExclusiveRename.h>

#include <Support/TempFolder.h>
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdio>
#include <sys/syscall.h>
#include <unistd.h>

using namespace mac;
using namespace testing;

namespace {

/// A disk that knows only plain moves, and the one of them that fails: counted from 1, none for 0.
bool isOldDisk = false, isDoneAllTheSame = false;
int failing = 0, moves = 0;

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
    return isOldDisk && flags != 0 ? failedWith(EINVAL) : systemRename(from, name, to, newName, flags);
}
extern "C" int renameat(int from, const char* name, int to, const char* newName) noexcept {
    const bool fails = ++moves == failing;
    const int done = !fails || isDoneAllTheSame ? systemRename(from, name, to, newName, 0) : 0;
    return fails ? failedWith(ETIMEDOUT) : done;
}

namespace {

struct ExclusiveRename : Test {
    ExclusiveRename() { isOldDisk = true; }
    ~ExclusiveRename() override { isOldDisk = false, failing = 0; }

    void letFail(int move, bool isDone) { failing = move, isDoneAllTheSame = isDone, moves = 0; }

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
    for (const auto* taken : {"taken", "folder"})
        EXPECT_EQ(move("file", taken), std::unexpected(ErrorCode::fileExists)) << taken;
    EXPECT_EQ(move("missing", "new"), std::unexpected(ErrorCode::noSuchFile));
    EXPECT_TRUE(move("file", "file"));
    EXPECT_EQ(place.read("to/file"), "text");
    EXPECT_EQ(place.read("to/taken"), "old");
    EXPECT_THAT(*to.names(), UnorderedElementsAre("taken", "folder", "file"));
}

/// A network disk may do a move or not, and the answer is lost either way.
TEST_F(ExclusiveRename, LosesNothingWithTheAnswer) {
    for (const auto move : {moveExclusively, moveByCopying})
        for (const std::string file : {"file", "folder/file"})
            for (int failing = 1; failing <= 5; ++failing)
                for (const bool isDone : {false, true}) {
                    SCOPED_TRACE(fmt::format("{} {} {} {}", move == moveByCopying, file, failing, isDone));
                    const auto name = file.substr(0, file.find('/'));
                    place.write("from/" + file, "text");
                    letFail(failing, isDone);
                    const bool hasMoved = move(from, name, to, name, nullptr).has_value();
                    EXPECT_EQ(place.read((hasMoved ? "to/" : "from/") + file), "text");
                    EXPECT_EQ(hasMoved, !place.has("from/" + name)) << "its old name is free";
                    EXPECT_EQ(hasMoved, place.has("to/" + name)) << "its new name is free for the next try";
                    for (const auto* folder : {"from", "to"})
                        std::filesystem::remove_all(place / folder), place.makeFolder(folder);
                    from = *OpenedFolder::open(place / "from"), to = *OpenedFolder::open(place / "to");
                }
}

} // namespace
