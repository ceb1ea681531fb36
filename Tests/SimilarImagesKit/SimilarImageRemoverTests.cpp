/*
 * Runs the remover over real JPEG files in a test home: photos are written, searched for, and then
 * marked by path. The three photos of the fixture show one scene at falling quality, so a search
 * puts them in one group with a as its best. Several tests alter the disk between the search and
 * the removal, because the remover must trust the files and not the scan. Each result is read from
 * the handled paths, the reasons for refusals and the journal.
 */
#include "SimilarPhotos.h"

#include <SimilarImagesKit/SimilarImageRemover.h>

#include <filesystem>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;
namespace fs = std::filesystem;

struct SimilarImageRemoverTest : Test {
    SimilarPhotos home;
    // The different qualities make different bytes, so these count as similar photos and not as
    // copies of one another. They follow home because members are initialized in order.
    const std::string a = home.photo("a.jpg", 1, 90), b = home.photo("b.jpg", 1, 85), c = home.photo("c.jpg", 1, 80);
    SimilarImageRemover remover{{DeletionScope::UserFiles{{home.path()}, home.path()}, {}, home / "journal"}};

    TrashRemoval remove(const PathSet& marked, const SimilarImageScan& scan, bool removesCopies = true,
                        bool dryRun = false) const {
        return remover.remove(marked, groupsOf(scan), home.path(), removesCopies, dryRun);
    }
    static std::map<std::string, std::string> reasons(const TrashRemoval& removal) {
        std::map<std::string, std::string> reasons;
        for (const auto& [name, reason] : removal.problems)
            reasons[name] = reason;
        return reasons;
    }
};

TEST_F(SimilarImageRemoverTest, MovesCheckedPhotosWithTheirCopies) {
    fs::copy_file(b, home / "copy.jpg");
    const auto scan = home.search();
    ASSERT_EQ(groupsOf(scan).size(), 1u);
    // The copy has the same bytes as b, so both paths belong to one image. Which of them gives the
    // id is left open, and the next line takes the other one.
    const std::string main = groupsOf(scan)[0]->images()[1]->id(); // of b and its copy
    const std::string other = main == b ? home / "copy.jpg" : b;

    // One marked path gives two handled ones because copies go along. A dry run reports them but
    // makes no record and moves nothing.
    const auto planned = remove({main}, scan, true, true);
    EXPECT_THAT(planned.handledPaths, SizeIs(2));
    EXPECT_FALSE(planned.record);
    EXPECT_TRUE(fs::exists(b));

    EXPECT_THAT(remove({main}, scan, false).handledPaths, ElementsAre(main));
    EXPECT_TRUE(fs::exists(other));
    // The scan is reused although one of its files has gone. c may still go, since a stays.
    const auto removal = remove({c}, scan);
    EXPECT_THAT(removal.handledPaths, ElementsAre(c));
    EXPECT_EQ(removal.freedBytes, removal.record->totalBytes());
    EXPECT_TRUE(home.has(".Trash/c.jpg"));
    EXPECT_THAT(home.read("journal"), HasSubstr("SIMILAR-IMAGES 1 files in 1 groups from " + home.path() + "\n"));
}

TEST_F(SimilarImageRemoverTest, OnePhotoAlwaysStays) {
    const auto scan = home.search();
    // With all three marked no photo is left to keep, so the whole group is refused instead of one
    // photo being picked to stay.
    const auto removal = remove({a, b, c}, scan);
    EXPECT_THAT(removal.handledPaths, IsEmpty());
    EXPECT_THAT(reasons(removal), AllOf(SizeIs(3), Each(Pair(_, "one photo in each group always stays"))));
    EXPECT_THAT(home.read("journal"), HasSubstr("SIMILAR-KEPT (one photo in each group always stays) " + a));
}

TEST_F(SimilarImageRemoverTest, WhatChangedSinceTheSearchStays) {
    const auto scan = home.search();
    const auto size = fs::file_size(b);
    // Equal size means that only a look at the content or the other file attributes can tell the
    // change.
    home.write("b.jpg", std::string(size, 'x')); // as large as before
    const auto removal = remove({b, c}, scan);
    EXPECT_THAT(removal.handledPaths, ElementsAre(c));
    EXPECT_THAT(reasons(removal), ElementsAre(Pair("b.jpg", "changed since the search or could not be read")));
}

TEST_F(SimilarImageRemoverTest, NothingGoesWithoutAnIntactPhotoThatStays) {
    const auto scan = home.search();
    fs::remove(a);
    EXPECT_THAT(remove({c}, scan, true, true).handledPaths, ElementsAre(c)) << "b is intact";
    home.write("b.jpg", "broken");
    const auto removal = remove({c}, scan);
    EXPECT_THAT(reasons(removal), ElementsAre(Pair("c.jpg", "the photo to keep changed or could not be read")));
    EXPECT_TRUE(fs::exists(c));
}

TEST_F(SimilarImageRemoverTest, NothingMoreGoesOnceThePhotoToKeepIsGone) {
    const auto scan = home.search();
    // a disappears right after b has been dealt with, so c stays only if the photo to keep is
    // checked again before each file.
    remover.deleter.onOutcome = [&](auto&) { fs::remove(a); };
    const auto removal = remove({b, c}, scan);
    EXPECT_THAT(removal.handledPaths, ElementsAre(b));
    EXPECT_THAT(reasons(removal), ElementsAre(Pair("c.jpg", "the photo to keep changed or could not be read")));
    EXPECT_TRUE(fs::exists(c));
}

TEST_F(SimilarImageRemoverTest, LockedPhotosStayWithoutAWord) {
    // A video with the same base name locks b.jpg, and the cover is locked by its folder. Locked
    // photos are neither problems nor counted as not tried.
    home.write("b.mov", "the video of a live photo");
    const auto cover = home.photo("Movies/CapCut/User Data/cover.jpg", 1, 70);
    const auto removal = remove({b, cover}, home.search());
    EXPECT_THAT(removal.handledPaths, IsEmpty());
    EXPECT_THAT(removal.problems, IsEmpty());
    EXPECT_EQ(removal.notTriedCount, 0);
}

TEST_F(SimilarImageRemoverTest, StopsBetweenGroups) {
    home.photo("d.jpg", 2, 90);
    const auto d = home.photo("e.jpg", 2, 80);
    const auto scan = home.search();
    ASSERT_EQ(groupsOf(scan).size(), 2u);
    const auto task = std::make_shared<mac::RunningTask>();
    const mac::RunningTask::Scope scope(task);
    // The callback cancels the running task after the first outcome. One group is done by then,
    // and the marked photo of the other is counted as not tried, not as a problem.
    const auto removal =
        remover.remove({b, d}, groupsOf(scan), home.path(), true, false, [&](auto&) { task->cancel(); });
    EXPECT_EQ(removal.handledPaths.size(), 1u);
    EXPECT_EQ(removal.notTriedCount, 1);
    EXPECT_THAT(removal.problems, IsEmpty());
}

} // namespace
} // namespace norvale
