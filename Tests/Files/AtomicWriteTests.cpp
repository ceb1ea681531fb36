/*
 * Checks that a file is replaced as a whole or not at all, that leftovers of interrupted saves are
 * cleared by age, and that reading and appending cope with odd files.
 */
#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Support/TempFolder.h>
#include <fcntl.h>
#include <gtest/gtest.h>

namespace mac {
namespace {

TEST(AtomicWrite, ReplacesAFileAndKeepsItsPermissions) {
    TempFolder folder;
    auto path = folder / "settings";
    ASSERT_TRUE(replaceFile(path, "old", 0600));
    std::string bytes(300'000, '\0');
    ASSERT_TRUE(replaceFile(path, bytes, 0644));
    EXPECT_EQ(readFile(path), bytes);
    // The second call asked for 0644, but the rights of the existing file win; the argument is for
    // new files.
    EXPECT_EQ(fileStatus(path)->permissions, 0600u);
    // The one name is settings, so no temporary file stays behind.
    EXPECT_EQ(namesInFolder(folder.path())->size(), 1u);
}

TEST(AtomicWrite, LeavesNothingBehindWhenItFails) {
    TempFolder folder;
    auto occupied = folder.makeFolder("occupied");
    EXPECT_EQ(replaceFile(occupied, "text").error(), ErrorCode::isDirectory);
    EXPECT_EQ(namesInFolder(folder.path())->size(), 1u);
    EXPECT_EQ(replaceFile(folder / "missing/file", "text").error(), ErrorCode::noSuchFile);
}

TEST(AtomicWrite, RemovesWhatKilledSavesLeft) {
    TempFolder folder;
    auto yesterday = std::filesystem::file_time_type::clock::now() - std::chrono::hours(25);
    // Both files are old enough, but notes lacks the prefix and must stay.
    for (const char* name : {".writing-a1b2c3", "notes"})
        std::filesystem::last_write_time(folder.write(name, "x"), yesterday);
    folder.write(".writing-d4e5f6", "x"); // of a save that goes on
    removeUnfinishedFiles(folder.path());
    EXPECT_FALSE(folder.has(".writing-a1b2c3"));
    EXPECT_TRUE(folder.has(".writing-d4e5f6"));
    EXPECT_TRUE(folder.has("notes"));
}

/// A full disk takes only the beginning of a line.
TEST(AppendLine, BeginsOnALineOfItsOwn) {
    TempFolder folder;
    Descriptor file(::open((folder / "log").c_str(), O_RDWR | O_APPEND | O_CREAT, 0600));
    appendLine(file, "one\n");
    // The torn line gets its end from the next call, which adds a line break before its own text.
    appendLine(file, "tw");
    appendLine(file, "three\n");
    EXPECT_EQ(folder.read("log"), "one\ntw\nthree\n");
}

TEST(AtomicWrite, ReadsOnlyFiles) {
    TempFolder folder;
    EXPECT_EQ(readFile(folder.path()).error(), ErrorCode::isDirectory);
    EXPECT_EQ(readFile(folder / "missing").error(), ErrorCode::noSuchFile);
    EXPECT_NE(readFile("/proc/self/mountinfo")->find(" / "), std::string::npos); // its size reads as 0
    const auto disk = folder.write("disk", "");
    // A size of 1 TiB with no blocks behind it; reading has to refuse it instead of asking for
    // that much memory.
    std::filesystem::resize_file(disk, 1ULL << 40); // takes no room
    EXPECT_EQ(readFile(disk).error(), errorCode(EFBIG));
}

} // namespace
} // namespace mac
