/*
 * Renders file icons to PNG and compares the bytes: a link to an app under /System/Cryptexes/App
 * gets the same icon as a plain app name, while a link to another place doesn't.
 */
#include <Views/FileIcons.h>

#include <Support/TempFolder.h>
#include <Views/Screen.h>

#include <filesystem>
#include <gtest/gtest.h>

namespace mac {
namespace {

struct FileIconTest : testing::Test {
    TempFolder folder;

    std::string iconOf(const std::string& name) const {
        Screen(fileIcon(folder / name), {32, 32}).savePicture(folder / "icon.png");
        return folder.read("icon.png");
    }
};

TEST_F(FileIconTest, OfTheAppWhereTheSystemHasALinkToIt) {
    std::filesystem::create_symlink("/System/Cryptexes/App/Browser.app", folder / "Browser.app");
    std::filesystem::create_symlink(folder / "Browser.app", folder / "Alias.app");
    const auto app = iconOf("Any other.app");
    // Compared inside EXPECT_TRUE so that a failure doesn't print the picture's bytes.
    EXPECT_TRUE(iconOf("Browser.app") == app);
    EXPECT_FALSE(iconOf("Alias.app") == app);
}

} // namespace
} // namespace mac
