/*
 * Tests the state of the similar images session without a search: the fixture builds a scan by
 * hand from eight made-up images and hands it over with show. Marks, filter, search text, level
 * and selection all act on that one scan, and the tests look at how a change of one affects the
 * others. Later tests let the disk vanish during an export or a removal, which finish on the main
 * queue, and check the exported table by itself.
 */
#include <SimilarImagesKit/SimilarPhotos.h>
#include <SimilarImagesUI/SimilarImagesSession.h>

#include <Services/SavePanel.h>
#include <Services/Settings.h>
#include <Tasks/MainQueue.h>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;
using enum SimilarGroupKind;
using Level = SimilarityLevel;

/// Groups are made of photos by their names: {"ab", similarShots} holds /a and /b.
struct SimilarImagesSessionTest : Test {
    TestHome home;
    AccessStore access{Edition::direct};
    SimilarImagesSession session{access};
    SimilarImageScan scan{.root = "/"};

    using Group = std::pair<std::string, SimilarGroupKind>;

    // Makes the images /a to /h of 10 bytes each. The number of an image is also its index in the
    // scan, so 'c' is 2.
    SimilarImagesSessionTest() {
        for (char name = 'a'; name <= 'h'; ++name) {
            SimilarImage image({{.path = std::string("/") + name, .logicalSize = 10, .freedAlone = 10}}, {});
            image.number = std::uint32_t(name - 'a');
            scan.images.push_back(std::make_shared<const SimilarImage>(image));
        }
    }
    // Groups share the image objects of the scan, so a photo can be in groups of several levels
    // and still be the same image. The first name of a group is its best photo and also gives the
    // group its id, such as "/c" for "cde".
    void add(Level level, const std::vector<Group>& groups) {
        for (const auto& [names, kind] : groups) {
            SimilarImageGroup::Images images;
            for (const char name : names)
                images.push_back(scan.images[std::size_t(name - 'a')]);
            scan.groups[std::size_t(level)].push_back(std::make_shared<const SimilarImageGroup>(kind, images));
        }
    }
    const SimilarImage& image(char name) const { return *scan.images[std::size_t(name - 'a')]; }
    // An id is a slash and a letter, so its second character is the name. The names come in the
    // order in which the session holds its marks.
    std::string marked() const {
        std::string names;
        for (const auto& each : session.marked->images)
            names += each->id()[1];
        return names;
    }
    std::string selected() const { return session.selectedGroupID().value_or("none"); }
};

TEST_F(SimilarImagesSessionTest, OnePhotoOfEachGroupStaysUnchecked) {
    add(Level::verySimilar, {{"ab", similarShots}, {"cde", similarShots}, {"fg", documents}});
    session.show(scan);
    const auto& pair = *session.groups()[0];
    session.setMarked(image('a'), pair, true);
    // With a marked, b is the last photo left in the group, so it can't be marked. The call below
    // is ignored rather than moving the mark.
    EXPECT_FALSE(session.canMark(image('b'), pair));
    session.setMarked(image('b'), pair, true);
    EXPECT_EQ(marked(), "a");
    // Replaces the mark on a by one on b, and in "cde" marks all but c. The documents f and g are
    // left out.
    session.selectAllButBest(session.groupsForSelectAllButBest);
    EXPECT_EQ(marked(), "bde") << "documents only with their own filter";
    session.setSearchText("/f");
    EXPECT_THAT(*session.groupsForSelectAllButBest, IsEmpty()) << "not even when nothing else is shown";
    session.setSearchText("");
    // With the filter on documents g is added, while the marks of groups that are now hidden stay.
    session.setFilter(documents);
    session.selectAllButBest(session.groupsForSelectAllButBest);
    EXPECT_EQ(marked(), "bdeg");
    session.unmarkAll(session.groups());
    EXPECT_EQ(marked(), "");
}

TEST_F(SimilarImagesSessionTest, AnotherLevelKeepsThePlaceAndTheRules) {
    add(Level::verySimilar, {{"ab", similarShots}, {"cde", similarShots}});
    add(Level::somewhatSimilar, {{"fg", documents}, {"de", similarShots}});
    session.show(scan);
    // One photo beyond the best in "ab" and two in "cde" make three.
    EXPECT_EQ(session.totals->extras, 3u);
    session.selectGroup("/c");
    session.selectAllButBest(session.groups());
    session.setFilter(similarShots);
    session.selectGroup("/c");
    // c is in no group of the new level, so the selection goes to the group that shares photos
    // with the old one. b loses its mark for the same reason. Both photos of "de" would be marked,
    // so d, the best, is released.
    session.setLevel(Level::somewhatSimilar);
    EXPECT_EQ(selected(), "/d");
    EXPECT_EQ(marked(), "e") << "d and e were both checked, and are all of a group now";
    EXPECT_EQ(mac::Settings::standard().integer("SimilarImages.level"), 2);
    EXPECT_EQ(SimilarImagesSession(access).level(), Level::somewhatSimilar);
    // This level has no groups at all, so the filter and the selection are dropped, but the
    // session can still tell that a looser level has some.
    session.setLevel(Level::almostIdentical);
    EXPECT_TRUE(session.hasLooserGroups());
    EXPECT_EQ(session.filter(), std::nullopt);
    EXPECT_EQ(selected(), "none");
}

TEST_F(SimilarImagesSessionTest, AStoredLevelMayBeAnything) {
    // One value below the range of the levels and one above it, both of which fall back to the
    // default.
    for (const int stored : {-1, 7}) {
        mac::Settings::standard().setInteger("SimilarImages.level", stored);
        EXPECT_EQ(SimilarImagesSession(access).level(), Level::verySimilar);
    }
}

TEST_F(SimilarImagesSessionTest, SearchingKeepsAVisibleSelection) {
    add(Level::verySimilar, {{"ab", similarShots}, {"cd", similarShots}});
    session.show(scan);
    session.selectGroup("/c");
    // Spaces around the text and upper case don't matter, so this still finds /d, and the selected
    // group stays in view.
    session.setSearchText(" /D ");
    EXPECT_EQ(selected(), "/c");
    // This hides the selected group, so the selection moves to the one that is still visible.
    session.setSearchText("/a");
    EXPECT_EQ(selected(), "/a");
    // Nothing but spaces counts as no search, and both groups are back.
    session.setSearchText("  ");
    EXPECT_EQ(session.visibleGroups->size(), 2u);
}

TEST_F(SimilarImagesSessionTest, ArrowsAndQuickLookGoThroughTheGroup) {
    add(Level::verySimilar, {{"abc", similarShots}, {"de", similarShots}});
    session.show(scan);
    // Without a selected image any step starts in the group at its first one. The next step, by 5,
    // stops at the last of three instead of wrapping around.
    session.moveImageSelection(-1);
    EXPECT_EQ(*session.selectedImageID, "/a");
    session.moveImageSelection(5);
    EXPECT_EQ(*session.selectedImageID, "/c");
    session.toggleQuickLook();
    EXPECT_EQ(*session.quickLookPath, "/c");
    session.toggleQuickLook();
    EXPECT_EQ(*session.quickLookPath, std::nullopt);
    // Another group clears the selected image, so Quick Look falls back to the first photo of that
    // group.
    session.selectGroup("/d");
    EXPECT_EQ(*session.selectedImageID, std::nullopt);
    session.toggleQuickLook();
    EXPECT_EQ(*session.quickLookPath, "/d");
}

/// An open panel lets everything else go on.
TEST_F(SimilarImagesSessionTest, TheDiskMayGoWhileTheSavePanelIsOpen) {
    struct Panel : mac::SavePanel {
        SimilarImagesSessionTest& test;
        // The panel is the shared one for as long as this object lives, so it has to be created
        // before the export and outlast it.
        explicit Panel(SimilarImagesSessionTest& owner) : test(owner) { setShared(this); }
        ~Panel() override { setShared(nullptr); }
        std::optional<std::string> choose(const mac::SavePanelRequest&) override {
            test.session.places.onChange(ScanPlaces::Change::lost);
            return test.home / "Photos.xlsx";
        }
    } panel(*this);
    add(Level::verySimilar, {{"ab", similarShots}});
    session.show(scan);
    session.exportAs(ExportFormat::xlsx);
    // The session has already dropped its groups by now, so the export must work on data it took
    // before the panel opened.
    mac::MainQueue::runUntil([&] { return home.has("Photos.xlsx"); });
    EXPECT_EQ(session.phase(), SimilarImagesSession::Phase::idle);
}

TEST_F(SimilarImagesSessionTest, TheDiskMayGoRightAfterTheRemovalIsConfirmed) {
    add(Level::verySimilar, {{"ab", similarShots}});
    session.show(scan);
    session.selectAllButBest(session.groups());
    session.removal.ask();
    session.confirmRemoval();
    // Comes before the main queue has run, so the removal is confirmed but not done. It still has
    // to reach its finished stage, with nothing handled, or the screen would wait for it.
    session.places.onChange(ScanPlaces::Change::lost);
    mac::MainQueue::runUntil([&] { return session.removal.stage() == TrashRemovalStage::finished; });
    EXPECT_THAT(session.removal.result()->handledPaths, IsEmpty());
    EXPECT_EQ(session.phase(), SimilarImagesSession::Phase::idle);
}

TEST_F(SimilarImagesSessionTest, TheTableTellsAllOfAPhoto) {
    // The first path gives the name and the place in the table. The second is a copy, which only
    // adds to the count in the last column.
    SimilarImage taken({{.path = "/Pictures/IMG_1.heic", .allocatedSize = 2'100'000}, {.path = "/copy"}},
                       {.pixelWidth = 4032, .pixelHeight = 3024, .captureTime = 1'714'558'830.5});
    const SimilarImagesExport exported{
        .groups = {std::make_shared<const SimilarImageGroup>(
            samePhoto, SimilarImageGroup::Images{std::make_shared<const SimilarImage>(taken), scan.images[0]})},
        .place = "demo",
        .isChecked = [](const SimilarImage& photo) { return photo.id() == "/a"; }};
    const auto table = exported.table(true);
    EXPECT_THAT(table.title, StartsWith("Similar Images · demo · Very Similar · "));
    EXPECT_EQ(table.columns.size(), 14u);
    // The time is written in UTC without its half second. The size appears twice, once for reading
    // in decimal units and once as plain bytes.
    EXPECT_THAT(table.rows.at(0),
                ElementsAre("", "1", "Same Photo", "IMG_1.heic", "/Pictures/IMG_1.heic", "2024-05-01 10:20:30", "",
                            "4032 × 3024", "HEIC", "2.1 MB", "2100000", "Yes", "No", "1"));
    EXPECT_THAT(table.rows.at(1), AllOf(Contains("a"), Contains("Yes")));
    // Without the option the table has one column less, 13 instead of 14.
    EXPECT_EQ(exported.table(false).columns.size(), 13u);
}

} // namespace
} // namespace norvale
