/*
 * Runs the whole search on a test home, from the files on disk to the groups of similar photos.
 * The finder collects the files, takes known analyses from its cache, reads the rest and reports
 * its progress. Exact copies become one image with several files, and similar images become
 * groups.
 */
#include "SimilarPhotos.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;
namespace fs = std::filesystem;

struct SimilarImageFinderTest : Test {
    SimilarPhotos home;
};

TEST_F(SimilarImageFinderTest, GroupsWhatLooksAlike) {
    home.photo("Pictures/beach.jpg", 1);
    home.photo("Pictures/beach small.JPG", 1, 50);
    home.photo("Pictures/forest.jpg", 2);
    fs::copy_file(home / "Pictures/beach.jpg", home / "copy.jpg");
    // Another name for the same file, which must not be counted as a photo of its own.
    fs::create_hard_link(home / "Pictures/forest.jpg", home / "Pictures/z link.jpg");
    home.write("Pictures/broken.png", "no picture");
    // Shares its name with "beach small.JPG" and so becomes the companion of that photo.
    home.write("Pictures/beach small.mov", "a video");
    home.photo("Pictures/Library.photoslibrary/inside.jpg", 1);
    home.photo("Library/hidden.jpg", 1);

    const auto scan = home.search();
    // Two beaches, the forest, the copy and the broken file make 5. The video, the link, the photo
    // library and the Library folder do not count.
    EXPECT_EQ(scan.fileCount, 5);
    EXPECT_EQ(scan.unreadableCount, 1);
    EXPECT_EQ(scan.images.size(), 3u);
    ASSERT_EQ(groupsOf(scan).size(), 1u);
    const SimilarImageGroup& group = *groupsOf(scan)[0];
    EXPECT_EQ(group.kind(), SimilarGroupKind::samePhoto);
    ASSERT_EQ(group.images().size(), 2u);
    for (const auto& image : group.images()) {
        EXPECT_EQ(image->file.hasCompanion, image->id().ends_with("small.JPG"));
        EXPECT_EQ(image->copies.size(), image->file.hasCompanion ? 0u : 1u);
    }
}

TEST_F(SimilarImageFinderTest, ReadsAPhotoOnce) {
    home.photo("a.jpg", 1);
    home.photo("b.jpg", 2);
    EXPECT_EQ(home.search().cachedCount, 0);
    home.photo("b.jpg", 3);
    std::vector<SimilarImageProgress> reports;
    const auto scan = home.finder.find(home.path(), home.path(), [&](const auto& now) { reports.push_back(now); });
    EXPECT_EQ(scan->cachedCount, 1);
    // The total covers just the photos that must be read: "a.jpg" is known, so "b.jpg" alone
    // remains.
    EXPECT_EQ(reports.front(), (SimilarImageProgress{0, 1}));
}

TEST_F(SimilarImageFinderTest, AnEmptyOrMissingPlace) {
    const auto scan = home.search();
    EXPECT_THAT(scan.images, IsEmpty());
    EXPECT_THAT(groupsOf(scan), IsEmpty());
    // A missing folder gives no result at all, while an empty one gives an empty scan.
    EXPECT_FALSE(home.finder.find(home.path(), home / "missing"));
}

} // namespace
} // namespace norvale
