#include <Files/AtomicWrite.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Listing.h>
#include <Support/TempFolder.h>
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
    EXPECT_EQ(fileStatus(path)->permissions, 0600u);
    EXPECT_EQ(namesInFolder(folder.path())->size(), 1u);
}

TEST(AtomicWrite, LeavesNothingBehindWhenItFails) {
    TempFolder folder;
    auto occupied = folder.makeFolder("occupied");
    EXPECT_EQ(replaceFile(occupied, "text").error(), ErrorCode::isDirectory);
    EXPECT_EQ(namesInFolder(folder.path())->size(), 1u);
    EXPECT_EQ(replaceFile(folder / "missing/file", "text").error(), ErrorCode::noSuchFile);
}

TEST(AtomicWrite, ReadsOnlyFiles) {
    TempFolder folder;
    EXPECT_EQ(readFile(folder.path()).error(), ErrorCode::isDirectory);
    EXPECT_EQ(readFile(folder / "missing").error(), ErrorCode::noSuchFile);
    EXPECT_NE(readFile("/proc/self/mountinfo")->find(" / "), std::string::npos); // its size reads as 0
}

} // namespace
} // namespace mac
