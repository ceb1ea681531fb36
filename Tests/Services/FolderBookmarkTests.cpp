/*
 * Checks that a folder bookmark follows the folder itself and turns to the stored path when the
 * folder found is another one. A bookmark is a property list, so the second test takes a real one
 * apart, changes single values and resolves the result. It counts as stale once folder and stored
 * path no longer agree.
 */
#include <Data/PropertyList.h>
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

/// The folder was removed and made anew; its old number now belongs to a neighbour.
TEST(FolderBookmark, IsNotLedToANeighbour) {
    TempFolder folder;
    auto bookmark = mac::PropertyList::parse(*mac::makeBookmark(folder.makeFolder("neighbour")));
    auto& values = *bookmark->dictionary();
    // The path now says "granted" while the number still leads to "neighbour", so the result shows
    // which of the two was followed.
    values["path"] = mac::PropertyList::Data{folder.makeFolder("granted")};
    auto old = values;
    old.erase("created");
    EXPECT_EQ(mac::resolveBookmark(mac::PropertyList(old).binary())->path, folder / "neighbour") << "it had no date";

    // A creation date that is off by one unmasks the neighbour, and the path decides.
    values["created"] = *values["created"].integer() - 1;
    auto resolved = mac::resolveBookmark(bookmark->binary());
    EXPECT_EQ(resolved->path, folder / "granted");
    EXPECT_TRUE(resolved->isStale);
}

} // namespace
