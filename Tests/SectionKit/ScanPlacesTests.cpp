/*
 * Drives ScanPlaces through start, folder choice, selection and loss of a place, with the fixture
 * itself standing in for the open panel. A test sets the panel's answer, calls chooseFolder() and
 * then compares the list, the selected place and the changes collected from onChange. start()
 * comes first in the tests, since nothing is selected before it.
 */
#include <SectionKit/ScanPlaces.h>

#include <CoreKit/LogRecorder.h>
#include <Services/OpenPanel.h>
#include <Support/TestHome.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

struct ScanPlacesTest : Test, mac::OpenPanel {
    TestHome home;
    LogRecorder log;
    AccessStore access{Edition::direct};
    // Built from access, so it has to be declared after it.
    ScanPlaces places{access, "Choose a folder to search.", LogChannel{"test"}};
    std::vector<ScanPlaces::Change> changes;
    std::vector<std::string> answer;

    ScanPlacesTest() {
        setShared(this);
        places.onChange = [this](auto change) { changes.push_back(change); };
    }
    ~ScanPlacesTest() override { setShared(nullptr); }
    // An empty answer stands for a cancelled panel. The checks on the request run at each
    // chooseFolder() that gets here.
    std::vector<std::string> choose(const mac::OpenPanelRequest& request) override {
        EXPECT_EQ(request.message, "Choose a folder to search.");
        EXPECT_TRUE(request.choosesFolders && !request.choosesFiles && !request.choosesSeveral);
        return answer;
    }
};

} // namespace

TEST_F(ScanPlacesTest, StartsAtHome) {
    EXPECT_EQ(places.selected(), nullptr);
    places.start();
    ASSERT_FALSE(places.locations().empty());
    EXPECT_EQ(places.locations().front().kind, ScanLocation::Kind::home);
    // Compares addresses, not values: selected() points at the element inside locations().
    EXPECT_EQ(places.selected(), &places.locations().front());
    EXPECT_FALSE(places.needsHomeAccess());
    EXPECT_THAT(changes, IsEmpty());
}

TEST_F(ScanPlacesTest, ListsOneChosenFolderLast) {
    places.start();
    auto count = places.locations().size();
    places.chooseFolder();
    EXPECT_THAT(changes, IsEmpty()) << "the panel was cancelled";

    for (std::string name : {"Photos", "Work"}) {
        answer = {home.makeFolder(name)};
        places.chooseFolder();
        // The second folder replaces the first: after Photos and after Work alike the list is one
        // longer than at the start.
        ASSERT_EQ(places.locations().size(), count + 1);
        EXPECT_EQ(places.locations().back(), (ScanLocation{ScanLocation::Kind::folder, home / name, name}));
        EXPECT_EQ(places.selected(), &places.locations().back());
    }
    places.select(places.locations().front());
    EXPECT_EQ(places.selected()->kind, ScanLocation::Kind::home);
    EXPECT_THAT(changes, ElementsAre(ScanPlaces::Change::folderChosen, ScanPlaces::Change::folderChosen,
                                     ScanPlaces::Change::selected));
}

TEST_F(ScanPlacesTest, HomeNeedsNoGrantOnceItWasChosenInThePanel) {
    AccessStore sandboxed(Edition::appStore);
    ScanPlaces inSandbox(sandboxed, "Choose a folder to search.", LogChannel{"test"});
    inSandbox.start();
    // Unlike the direct edition in StartsAtHome, this one starts without access to the home
    // folder.
    EXPECT_TRUE(inSandbox.needsHomeAccess());
    answer = {home.path()};
    inSandbox.chooseFolder();
    EXPECT_FALSE(inSandbox.needsHomeAccess());
    answer = {home.makeFolder("Photos")};
    inSandbox.chooseFolder();
    inSandbox.select(inSandbox.locations().front());
    // Choosing Photos gives up the grant for home, so selecting home again is not enough to read
    // it.
    EXPECT_TRUE(inSandbox.needsHomeAccess()) << "another folder took its place";
}

TEST_F(ScanPlacesTest, GoesHomeWhenTheChosenVolumeWasEjectedMeanwhile) {
    places.start();
    // This volume is not in the list. The request ends at home with lost as the one change, not
    // selected followed by lost.
    places.select({ScanLocation::Kind::volume, "/Volumes/Backup", "Backup"});
    EXPECT_EQ(places.selected()->kind, ScanLocation::Kind::home);
    EXPECT_THAT(changes, ElementsAre(ScanPlaces::Change::lost));
    EXPECT_THAT(log.lines(), Contains("[INFO] [test] Selected location is gone; back to Home"));
}

TEST_F(ScanPlacesTest, MapsWholeDisks) {
    ScanPlaces disks{access, "Choose a folder to search.", LogChannel{"test"}, ScanPlaces::Kind::wholeDisks};
    disks.start();
    ASSERT_TRUE(disks.selected());
    EXPECT_EQ(*disks.selected(), ScanLocations::startupDisk());
    disks.select({ScanLocation::Kind::volume, "/Volumes/Backup", "Backup"});
    disks.refresh();
    // In this mode the fallback is the startup disk, so the log line carries that disk's name
    // instead of Home.
    EXPECT_EQ(disks.selected()->kind, ScanLocation::Kind::startupDisk);
    EXPECT_THAT(log.lines(), Contains("[INFO] [test] Selected location is gone; back to " + disks.selected()->name));
}
