#include <Views/FileIcons.h>

#include <Support/TempFolder.h>
#include <Views/Screen.h>

#include <filesystem>
#include <gtest/gtest.h>

namespace mac {
namespace {

struct FileIconTest : testing::Test {
    TempFolder folder;

    std::string pictureOf(const View& icon) const {
        Screen(icon, {32, 32}).savePicture(folder / "icon.png");
        return folder.read("icon.png");
    }
    std::string iconOf(const std::string& name) const { return pictureOf(fileIcon(folder / name)); }
};

TEST_F(FileIconTest, OfAProgramWhateverItsNameEndsWith) {
    for (const auto* name : {"tool", "com.example.daemon", "page.html"})
        std::filesystem::permissions(folder.write(name, ""), std::filesystem::perms::owner_all);
    const auto program = pictureOf(executableIcon());
    EXPECT_TRUE(iconOf("tool") == program);
    EXPECT_TRUE(iconOf("com.example.daemon") == program);
    EXPECT_FALSE(iconOf("page.html") == program) << "on some disks every file may be run";
}

TEST_F(FileIconTest, OfTheAppWhereTheSystemHasALinkToIt) {
    std::filesystem::create_symlink("/System/Cryptexes/App/Browser.app", folder / "Browser.app");
    std::filesystem::create_symlink(folder / "Browser.app", folder / "Alias.app");
    const auto app = iconOf("Any other.app");
    EXPECT_TRUE(iconOf("Browser.app") == app);
    EXPECT_FALSE(iconOf("Alias.app") == app);
}

} // namespace
} // namespace mac
