/*
 * Checks that a folder, once opened, is a firm hold on one place. Opening refuses links at every
 * level of the path, and the methods accept only plain names of direct entries. The hold stays on
 * the folder itself when its path changes, and a move between two such folders never replaces what
 * is there.
 */
#include <Files/ErrorCodes.h>
#include <Files/OpenedFolder.h>

#include "Support/TempFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace mac;
using testing::UnorderedElementsAre;

TEST(OpenedFolder, refusesLinksAtEveryLevel) {
    TempFolder disk;
    disk.write("a/b/file", "x");
    // Link targets are relative to where the link lies: this one leads to the folder a, the next
    // from a/link to a/b.
    std::filesystem::create_directory_symlink("a", disk / "link");
    std::filesystem::create_directory_symlink("b", disk / "a/link");
    const std::pair<const char*, int> cases[] = {
        {"link", ErrorCode::tooManyLinks},    {"link/b", ErrorCode::tooManyLinks},
        {"a/link", ErrorCode::tooManyLinks},  {"a/b/file", ErrorCode::notDirectory},
        {"a/missing", ErrorCode::noSuchFile}, {"a/../a", ErrorCode::invalidArgument},
    };
    for (auto [path, error] : cases) {
        auto folder = OpenedFolder::open(disk / path);
        EXPECT_EQ(folder ? 0 : folder.error(), error) << path;
    }
    // Doubled and trailing slashes do no harm, but a path has to start at the root.
    EXPECT_TRUE(OpenedFolder::open(disk / "a//b/"));
    EXPECT_FALSE(OpenedFolder::open("a"));
}

TEST(OpenedFolder, worksOnItsOwnEntriesOnly) {
    TempFolder disk;
    disk.write("a/file", "x");
    disk.write("precious", "x");
    auto folder = OpenedFolder::open(disk / "a");
    ASSERT_TRUE(folder);
    // The last name is given with its length of 6, so it keeps the null byte. A system call would
    // read it as just "file", an entry that exists.
    const std::string names[] = {"../precious", "..", ".", "", "file/", {"file\0x", 6}};
    for (const auto& name : names) {
        EXPECT_FALSE(folder->removeFile(name)) << name;
        EXPECT_FALSE(folder->status(name)) << name;
        EXPECT_FALSE(moveExclusively(*folder, "file", *folder, name)) << name;
    }
    // The path is gone now, but the calls below still reach the same folder.
    std::filesystem::rename(disk / "a", disk / "moved");
    EXPECT_TRUE(folder->makeFolder("new"));
    EXPECT_THAT(*folder->names(), UnorderedElementsAre("file", "new"));
    EXPECT_TRUE(folder->removeFolder("new"));
    EXPECT_TRUE(folder->removeFile("file"));
    EXPECT_TRUE(disk.has("precious"));
}

TEST(OpenedFolder, movesWithoutReplacing) {
    TempFolder disk;
    disk.write("a/file", "new");
    disk.write("b/file", "old");
    auto from = OpenedFolder::open(disk / "a"), to = OpenedFolder::open(disk / "b");
    ASSERT_TRUE(from && to);
    EXPECT_EQ(moveExclusively(*from, "file", *to, "file"), std::unexpected(ErrorCode::fileExists));
    EXPECT_TRUE(moveExclusively(*from, "file", *to, "other"));
    EXPECT_EQ(disk.read("b/file"), "old");
    EXPECT_EQ(disk.read("b/other"), "new");
}
