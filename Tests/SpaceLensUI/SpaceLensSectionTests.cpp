/*
 * Drives the whole section, from scan to Trash and back, through a session and a screen that shows
 * it. A test usually scans first, then acts on the session or on the screen's texts, keys and
 * pointer, and checks both sides. Work is done on the main queue, so a test has to settle the
 * screen or wait for a condition before it looks at the outcome. The last test needs none of this
 * and checks the geometry of the rings alone.
 */
#include <SpaceLensUI/SpaceLensRootView.h>
#include <SpaceLensUI/SpaceSunburstView.h>
#include <SpaceLensUI/SunburstRings.h>

#include <CommonUI/ModulePaletteStyle.h>
#include <Files/Path.h>
#include <Services/Pasteboard.h>
#include <Support/RunFor.h>
#include <Support/TestHome.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

// Members are built from top to bottom and destroyed the other way round: the home folder has to
// exist before its name is read, and the screen goes before the session it was given.
struct SpaceLensSectionTest : Test {
    TestHome home;
    const std::string place = mac::lastComponent(home.path());
    AccessStore access{Edition::direct};
    SpaceLensSession session{access};
    Screen screen{View(SpaceLensRootView{session}).modifier(ModuleScreen{ModulePalette::spaceLens})};

    SpaceLensSectionTest() {
        // In blocks, Work has 40 + 20 + 10 = 70, Music 30 and notes 5, together 105. The tests
        // rely on this order by size.
        write("Work/Plans/House/roof", 40);
        write("Work/Plans/pond", 20);
        write("Work/letter", 10);
        write("Music/song", 30);
        write("notes", 5);
        screen.settle();
        session.places.select({ScanLocation::Kind::home, home.path(), place});
    }

    void write(std::string_view name, std::size_t blocks) const { home.write(name, std::string(blocks * 4096, 'x')); }
    template <class Condition>
    bool waitUntil(Condition isDone) {
        return MainQueue::runUntil(isDone);
    }
    bool waitFor(const std::string& text) {
        return waitUntil([&] { return screen.shows(text); });
    }
    // ASSERT needs a function that returns void, and a failure leaves this helper but not the test
    // that called it.
    void scan() {
        session.startScan();
        ASSERT_TRUE(waitFor("Check items to move them to the Trash"));
    }
    // Looks the item up in the current map, so a scan must have ended. What it answers belongs to
    // that map; ask again after a new scan. A name that its folder doesn't hold throws, which
    // fails the test.
    SpaceSelection item(const std::string& name) const {
        const DiskTree& tree = session.map()->tree();
        auto parent = *tree.directoryAtPath(mac::parent(home / name));
        for (auto each : tree.sortedChildren(parent))
            if (tree.nameBytes(each) == mac::lastComponent(name)) return {each, parent};
        throw std::out_of_range(name);
    }
    void open(const std::string& name) { session.open(*item(name).directory()); }
    std::string openFolder() const { return session.folderName(session.folder()); }
    // Expects exactly one marked item, as the texts count it. The button with the ellipsis asks
    // first, the one without it confirms.
    void remove() {
        EXPECT_TRUE(screen.press("Move to Trash…"));
        ASSERT_TRUE(waitFor("Move 1 item to the Trash?"));
        EXPECT_TRUE(screen.press("Move to Trash"));
        ASSERT_TRUE(waitFor("Moved 1 item to the Trash"));
    }
};

} // namespace

TEST_F(SpaceLensSectionTest, GoesTheWholeWay) {
    scan();
    EXPECT_EQ(openFolder(), place);
    open("Work");
    screen.settle();
    session.setMarked(item("Work/Plans"), true);
    // The preview shows a file inside the folder that is about to go, so the removal has to close
    // it.
    session.quickLookPath = home / "Work/Plans/House/roof";
    remove();
    EXPECT_FALSE(home.has("Work/Plans"));
    EXPECT_EQ(session.quickLookPath.get(), std::nullopt);
    EXPECT_TRUE(session.marks().isEmpty());
    // Of 105 blocks, the 60 of Plans move from the scanned to the trashed ones.
    EXPECT_EQ(session.map()->scan().scannedBytes(), 45 * 4096);
    EXPECT_EQ(session.map()->scan().trashedBytes, 60 * 4096);

    EXPECT_TRUE(screen.press("Put Back"));
    // The old map still counts 60 trashed blocks, so zero tells the new one from it. There may be
    // no map at all while a scan runs, hence the first check.
    const auto hasNewMap = [&] { return session.map() && session.map()->scan().trashedBytes == 0; };
    ASSERT_TRUE(waitUntil(hasNewMap));
    EXPECT_TRUE(home.has("Work/Plans/House/roof"));
    EXPECT_EQ(openFolder(), "Work") << "the folder that was open is open again";
    EXPECT_EQ(session.removal.record(), nullptr);
}

TEST_F(SpaceLensSectionTest, LeavesAFolderThatWentToTheTrash) {
    scan();
    // Each step adds to the history, so House, Plans, Work and Music lie behind each other when
    // Plans is removed.
    for (auto name : {"Music", "Work", "Work/Plans", "Work/Plans/House"})
        open(name);
    session.setMarked(item("Work/Plans"), true);
    screen.settle();
    remove();
    // House and Plans are gone, so the nearest folder that is left opens. Going back then leads to
    // Music and not to a folder in the Trash.
    EXPECT_EQ(openFolder(), "Work");
    EXPECT_FALSE(session.isMarked(item("Work/letter")));
    session.goBack();
    EXPECT_EQ(openFolder(), "Music");
}

TEST_F(SpaceLensSectionTest, AScanThatWasReplacedChangesNothing) {
    session.startScan();
    // The second start replaces the first scan, and the stop ends the second. The time that
    // follows lets a late result of either arrive, which must change neither phase nor map.
    session.startScan();
    session.stopScan();
    runFor(std::chrono::milliseconds(100));
    EXPECT_EQ(session.phase(), SpaceLensSession::Phase::idle);
    EXPECT_EQ(session.map(), nullptr);
    // A place that is missing makes the scan fail. The check below is an EXPECT so that the folder
    // gets its name back even if it fails; otherwise the test home would not be removed at the
    // end.
    std::filesystem::rename(home.path(), home.path() + "-gone");
    session.startScan();
    EXPECT_TRUE(waitFor("Can't Map This Place"));
    std::filesystem::rename(home.path() + "-gone", home.path());
}

TEST_F(SpaceLensSectionTest, AnOpenMenuMeansNothingInAnotherMap) {
    scan();
    screen.settle();
    const Point at = screen.find("Work")->frame.center();
    ASSERT_TRUE(screen.tree().contextMenu({.location = at, .windowLocation = at}));
    screen.settle();
    ASSERT_TRUE(screen.shows("Check for Removal"));
    // The menu stays open while its map is dropped at once and another one takes over. Its command
    // was meant for an item of the first map, so pressing it must mark nothing in the second.
    session.startScan();
    ASSERT_EQ(session.map(), nullptr);
    ASSERT_TRUE(waitUntil([&] { return session.map() != nullptr; }));
    EXPECT_TRUE(screen.press("Check for Removal"));
    EXPECT_TRUE(session.marks().isEmpty());
}

TEST_F(SpaceLensSectionTest, FindsByNameAndShowsInItsFolder) {
    scan();
    // The second text comes before the first search is waited for, and the result has to be that
    // of the second.
    session.search.setText("nothing like it");
    session.search.setText("ROOF");
    ASSERT_TRUE(waitFor("1 item in " + place));
    EXPECT_EQ(screen.find("1 item in " + place)->words.role, Role::alert) << "spoken";
    EXPECT_THAT(session.search.result()->matches, ElementsAre(item("Work/Plans/House/roof")));
    EXPECT_TRUE(screen.shows(home / "Work/Plans/House"));
    // Showing a match opens the folder that holds it, selects it there and ends the search.
    session.showInList(session.search.result()->matches.front());
    screen.settle();
    EXPECT_EQ(openFolder(), "House");
    EXPECT_EQ(session.selection(), item("Work/Plans/House/roof"));
    EXPECT_FALSE(session.search.isActive());
}

TEST_F(SpaceLensSectionTest, WorksWithoutTheMouse) {
    scan();
    screen.settle();
    // The click only selects the row, so that the keys have a place to start from.
    EXPECT_TRUE(screen.click("Work"));
    screen.settle();
    screen.key(Key::returnKey);
    screen.settle();
    EXPECT_EQ(openFolder(), "Work");
    // Plans, with 60 of the 70 blocks in Work, is the first row.
    screen.key(Key::down); // the keyboard goes on in the folder
    screen.settle();
    ASSERT_EQ(session.selection(), item("Work/Plans"));
    // Right opens the row in place, so Down goes to House inside it and not to letter.
    screen.key(Key::right);
    screen.key(Key::down);
    screen.settle();
    EXPECT_EQ(session.selection(), item("Work/Plans/House"));
    screen.key(Key::returnKey);
    screen.settle();
    EXPECT_EQ(openFolder(), "House");
}

TEST_F(SpaceLensSectionTest, PreviewsAndCopiesSelectedRowsInTheOrderOfTheList) {
    scan();
    session.select(item("Work/Plans/House")); // opens the rows on the way, "Work" being the largest
    // A set has an order of its own, so the result must come from the list: Work with 70 blocks,
    // letter inside it, then Music with 30.
    const std::set rows{SpaceRow::of(item("Music")), SpaceRow::of(item("Work/letter")), SpaceRow::of(item("Work"))};
    session.copyPaths(rows);
    EXPECT_EQ(mac::Pasteboard::general().text(), home / "Work" + "\n" + home / "Work/letter" + "\n" + home / "Music");
    // The preview begins with the row that is higher in the list: letter, as it lies within Work.
    session.quickLook({SpaceRow::of(item("Music")), SpaceRow::of(item("Work/letter"))});
    EXPECT_EQ(session.quickLookPath.get(), home / "Work/letter");
}

TEST_F(SpaceLensSectionTest, ASmallChartSaysBelowItWhatThePointerIsOn) {
    scan();
    Screen chart(SpaceSunburstView{session}, {260, 200});
    EXPECT_TRUE(chart.shows(place));
    const auto rings = chart.find("Space map of " + place)->frame;
    // A fifth of the height to the right of the center is past the middle disc and in the first
    // ring. Work covers that side, as it takes the first two thirds of the turn.
    chart.tree().pointerMoved(rings.center() + Point{rings.height * 0.2, 0});
    EXPECT_TRUE(chart.shows("Work"));
}

TEST_F(SpaceLensSectionTest, AChartInALowWindowIsWholeAndHasItsTextBesideIt) {
    scan();
    Screen chart(SpaceSunburstView{session}, {260, 108});
    const Rect rings = chart.find("Space map of " + place)->frame;
    const double radius = 40; // the least
    // The circle must fit into a height of 108, so its center has to lie between 40 and 68. The
    // name then stands to the right of the rings.
    EXPECT_GE(rings.width, 2 * radius);
    EXPECT_GE(rings.height, 2 * radius);
    EXPECT_GE(rings.center().y, radius);
    EXPECT_LE(rings.center().y, 108 - radius);
    EXPECT_GE(chart.find(place)->frame.x, rings.right());
}

TEST_F(SpaceLensSectionTest, TheChartShowsTheWayInAndOut) {
    scan();
    screen.settle();
    const auto chart = screen.find("Space map of " + place)->frame;
    // Computes the same rings as the view from the size of its frame. Their center is relative to
    // the chart, so the chart's origin is added for a point on the screen.
    const SunburstRings rings(chart.size(), SunburstLayout::defaultDepth);
    // "Work", the largest, begins at the top and takes two thirds of the turn.
    const Point work = chart.origin() + rings.center + Point{rings.inner + rings.width / 2, 0};
    // Sends a double click as the system does: a press and release with count 1, then another with
    // count 2.
    auto click = [&](Point at, int clicks) {
        for (int i = 1; i <= clicks; ++i) {
            screen.tree().pointerPressed({.location = at, .clicks = i});
            screen.tree().pointerReleased({.location = at, .clicks = i});
        }
    };
    screen.tree().pointerMoved(work);
    EXPECT_TRUE(screen.shows("Space map of " + place));
    click(work, 1);
    // A single click takes effect with a delay, as a second one may follow, so the selection has
    // to be waited for.
    ASSERT_TRUE(waitUntil([&] { return session.selection().has_value(); }));
    EXPECT_EQ(session.selection(), item("Work"));
    click(work, 2);
    EXPECT_EQ(openFolder(), "Work");
    // Long enough for the delayed single click to show up if the double click had not called it
    // off.
    runFor(std::chrono::milliseconds(600));
    EXPECT_EQ(session.selection(), std::nullopt) << "a double click is no click";
    // The center leads out to the enclosing folder.
    click(chart.center(), 1);
    EXPECT_TRUE(waitUntil([&] { return openFolder() == place; }));
}

TEST(SunburstRings, KnowWhatLiesWhere) {
    const SpaceSelection item{DiskTree::File{1}, DiskTree::root};
    // One segment on the first ring, from the top clockwise to the bottom: the right half.
    const SunburstLayout layout{.depth = 4, .segments = {{.content = item, .depth = 1, .start = 0, .end = 0.5}}};
    const SunburstRings rings({208, 408}, 4);
    // The outermost ring ends at 30 + 4 × 17.5 = 100, which fits into half of the narrower side,
    // 104.
    EXPECT_EQ(rings.inner, 30);
    EXPECT_EQ(rings.width, 17.5);
    auto hit = [&](double x, double y) { return rings.hit(rings.center + Point{x, y}, layout); };
    // The border at 30 belongs to the ring: 29.9 is still the center, 30 is the segment.
    EXPECT_TRUE(std::holds_alternative<SunburstRings::Center>(hit(0, -29.9)));
    EXPECT_EQ(std::get<std::size_t>(hit(0, -30)), 0u);
    EXPECT_EQ(std::get<std::size_t>(hit(40, 0)), 0u);
    // The first point lies on the first ring but in its empty left half, the second on ring two,
    // from 47.5 to 65, which has no segment, and the third beyond the last ring at 100.
    for (auto [x, y] : {std::pair(-40, 0), {0, -60}, {0, -101}})
        EXPECT_TRUE(std::holds_alternative<SunburstRings::Outside>(hit(x, y))) << x << " " << y;
    EXPECT_EQ(SunburstRings({80, 80}, 4).inner, 12);
}
