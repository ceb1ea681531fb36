#include <Services/FolderBookmark.h>
#include <Support/TempFolder.h>

#include <gtest/gtest.h>

namespace {

TEST(FolderBookmark, FindsTheFolderUnderItsNewName) {
    TempFolder folder;
    auto bookmark = mac::makeBookmark(folder.makeFolder("old"));
    ASSERT_TRUE(bookmark);
    EXPECT_EQ(mac::resolveBookmark(*bookmark)->path, folder / "old");
    EXPECT_FALSE(mac::resolveBookmark(*bookmark)->isStale);

    std::filesystem::rename(folder / "old", folder / "new");
    EXPECT_EQ(mac::resolveBookmark(*bookmark)->path, folder / "new");
    EXPECT_TRUE(mac::resolveBookmark(*bookmark)->isStale);

    std::filesystem::remove(folder / "new");
    EXPECT_FALSE(mac::resolveBookmark(*bookmark));
    EXPECT_FALSE(mac::resolveBookmark("no bookmark"));
}

} // namespace
