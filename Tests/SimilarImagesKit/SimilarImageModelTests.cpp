/*
 * Checks the rules for what to keep and what may go, on images and groups made up without files on
 * disk. A SimilarImage holds one or more identical files, the first of them its main copy, and a
 * SimilarImageGroup holds the images that look alike. Both are shared as constant objects, so
 * removing paths yields new ones instead of changing those in use.
 */
#include "SimilarPhotos.h"

#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;

// One number fills all three sizes, and the added date counts seconds from 1970.
SimilarImageFile file(const std::string& path, std::int64_t freed = 100, std::optional<int> added = {}) {
    SimilarImageFile file{.path = path, .logicalSize = freed, .allocatedSize = freed, .freedAlone = freed};
    if (added) file.addedDate = mac::dateFromUnix(std::int64_t(*added));
    return file;
}

std::shared_ptr<const SimilarImage> image(std::vector<SimilarImageFile> files, ImageAnalysis analysis = {}) {
    return std::make_shared<const SimilarImage>(std::move(files), analysis);
}

TEST(SimilarImageModelTest, TheMainCopyLiesOutsideOfDownloadsAndCameFirst) {
    // "/a" and "/b" came at the same time, so the path decides between them; "/c" has no date and
    // follows. The file in Downloads comes last although it is the oldest.
    const auto photo = image({file("/Downloads/a", 1, 1), file("/c"), file("/b", 1, 5), file("/a", 1, 5)});
    EXPECT_EQ(photo->id(), "/a");
    EXPECT_THAT(photo->copies, ElementsAre(Field(&SimilarImageFile::path, "/b"), Field(&SimilarImageFile::path, "/c"),
                                           Field(&SimilarImageFile::path, "/Downloads/a")));
    EXPECT_EQ(photo->removing({"/a"})->id(), "/b");
    // An image without files is none.
    EXPECT_FALSE(photo->removing({"/a", "/b", "/c", "/Downloads/a"}));
}

TEST(SimilarImageModelTest, SharedStorageIsFreedWithTheLastClone) {
    auto one = file("/a", 100), other = file("/b", 100);
    // Deleting one clone frees nothing while another still holds the storage.
    one.freedAlone = other.freedAlone = 0;
    one.cloneSet = other.cloneSet = {7, 2};
    // Both clones of the set are in this image, so the shared 100 bytes come free once and not
    // twice.
    EXPECT_EQ(image({one, other})->freedBytes(true), 100);
    EXPECT_EQ(image({one, other})->freedBytes(false), 0);
    // A third clone lies elsewhere and keeps the storage in use.
    one.cloneSet->count = other.cloneSet->count = 3;
    EXPECT_EQ(image({one, other})->freedBytes(true), 0);
}

TEST(SimilarImageModelTest, SuggestsTheBestPhoto) {
    using enum SimilarGroupKind;
    const ImageAnalysis plain{.pixelWidth = 4000, .pixelHeight = 3000, .score = 0.9F};
    ImageAnalysis withFace = plain, small = plain;
    withFace.faceQuality = 0.4F;
    withFace.score = 0.1F;
    small.pixelWidth = 1000;
    small.score = 1;
    const auto best = [](SimilarGroupKind kind, SimilarImageGroup::Images images) {
        return SimilarImageGroup(kind, std::move(images)).bestImage().id();
    };
    // Among versions of the same photo the one with more pixels wins, even against a higher score
    // and a larger file.
    EXPECT_EQ(best(samePhoto, {image({file("/small", 900)}, small), image({file("/large", 100)}, plain)}), "/large");
    const SimilarImageGroup::Images shots{image({file("/a", 200)}, plain), image({file("/b", 100)}, withFace)};
    // A face outweighs the score here, 0.1 against 0.9, but does not help among documents.
    EXPECT_EQ(best(similarShots, shots), "/b");
    EXPECT_EQ(best(documents, shots), "/a");
    // Equal photos leave the choice to the first.
    EXPECT_EQ(best(similarShots, {image({file("/a")}, plain), image({file("/b")}, plain)}), "/a");
}

TEST(SimilarImageModelTest, CountsAndChecksOnlyWhatMayGo) {
    auto locked = file("/locked", 900), live = file("/live", 800);
    locked.lock = DuplicateLock{};
    live.hasCompanion = true;
    const SimilarImageGroup group(SimilarGroupKind::similarShots,
                                  {image({file("/a", 300)}), image({file("/b", 200)}), image({live}), image({locked})});
    // "/a" and "/b" are the ones that may go. The larger of them is not counted, which leaves 200
    // of the 500 bytes.
    EXPECT_EQ(group.reclaimableBytes(), 200);
    EXPECT_EQ(group.bestImage().id(), "/locked");
    // Besides the best photo, the one with a companion is left out.
    EXPECT_THAT(group.allButBest(), SizeIs(2));
}

TEST(SimilarImageModelTest, AGroupNeedsTwoPhotos) {
    const SimilarGroups groups{std::make_shared<const SimilarImageGroup>(
        SimilarGroupKind::samePhoto,
        SimilarImageGroup::Images{image({file("/a"), file("/copy")}), image({file("/b")})})};
    // Compares pointers, so an untouched group must come back as the very same object.
    EXPECT_EQ(removing(groups, {"/other"}), groups);
    // The copy takes the place of "/a", so there are still two photos.
    EXPECT_THAT(paths(*removing(groups, {"/a"}).at(0)), ElementsAre("/copy", "/b"));
    // "/a" and "/copy" are two files but one photo, and that is no group.
    EXPECT_THAT(removing(groups, {"/b"}), IsEmpty());
}

} // namespace
} // namespace norvale
