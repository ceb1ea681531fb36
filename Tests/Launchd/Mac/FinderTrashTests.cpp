/*
 * Has launchctl move items to the Trash and put them back, as an ordinary user, and looks at the
 * exit status and at the disk after each step. The tests work on real folders of the Mac they run
 * on, so those that take something away also rely on putting it back.
 */
#include <Data/FileURL.h>
#include <Files/Attributes.h>
#include <Files/Path.h>
#include <Services/Process.h>
#include <Services/Users.h>
#include <Support/NextFileDate.h>

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

// What the Finder has launchd do for the person at the Mac.

namespace mac {
namespace {

namespace fs = std::filesystem;

int launchctl(const char* verb, const std::string& path) {
    // A missing result becomes -1, which can't be mistaken for success.
    return runProgram("/bin/launchctl", {verb, path}).value_or(ProgramResult{.status = -1}).status;
}

struct FinderTrash : testing::Test {
    void SetUp() override {
        if (::getuid() == 0) GTEST_SKIP() << "the Trash is the person's";
    }
    std::string trash = homeFolder() + "/.Trash/";
};

TEST_F(FinderTrash, TakesTheSystemsItemsAndGivesThemBack) {
    const std::string logs = "/Library/Logs";
    // The folder belongs to user 0, so the person running the test couldn't simply rename it.
    ASSERT_EQ(fileStatus(logs)->owner, 0u);
    ASSERT_EQ(launchctl("trash", logs), 0);
    EXPECT_FALSE(fileExists(logs));
    EXPECT_EQ(launchctl("trashed-from", trash + "Logs"), 0);
    EXPECT_EQ(launchctl("put-back", trash + "Logs"), 0);
    EXPECT_TRUE(fileExists(logs));
    // The item has left the Trash, so a second attempt has nothing to give back.
    EXPECT_NE(launchctl("put-back", trash + "Logs"), 0);
}

TEST_F(FinderTrash, PutsBackOnlyWhatItTook) {
    const std::string letter = homeFolder() + "/Documents/letter";
    std::ofstream(letter) << "old";
    // The file written below may get the inode number of the removed one; a later date still tells
    // the two apart.
    waitForNextFileDate();
    ASSERT_EQ(launchctl("trash", letter), 0);
    fs::remove(trash + "letter");
    std::ofstream(trash + "letter") << "another";
    EXPECT_NE(launchctl("put-back", trash + "letter"), 0);
    EXPECT_FALSE(fileExists(letter));
}

TEST_F(FinderTrash, TakesWhatHasAnOldName) {
    const std::string name = "Caf\xe9"; // not UTF-8
    std::ofstream(homeFolder() + "/Documents/" + name) << "old";
    // The byte 0xe9 can't stand in a text of UTF-8, so the path travels as a file URL with the
    // byte escaped.
    EXPECT_EQ(launchctl("trash", fileURL(homeFolder() + "/Documents/" + name)), 0);
    EXPECT_EQ(launchctl("put-back", fileURL(trash + name)), 0);
    EXPECT_TRUE(fileExists(homeFolder() + "/Documents/" + name));
}

TEST_F(FinderTrash, LeavesTheSystemItselfAlone) {
    // The folders themselves are refused, though an item inside one, such as /Library/Logs above,
    // may be moved.
    const std::string kept[] = {"/System/Library", "/System",  "/Library",        "/Applications",
                                "/private/var/db", "/private", "/Volumes/Backup", homeFolder() + "/Library"};
    for (const std::string& path : kept)
        EXPECT_NE(launchctl("trash", path), 0) << path;
    EXPECT_NE(launchctl("trash", "/Library/Missing"), 0);
}

} // namespace
} // namespace mac
