/*
 * Runs ScanPlaces and TableExporter against real tmpfs mounts below /Volumes: a disk appears, is
 * selected, gets too full for an export and is unmounted. The steps build on each other in one
 * test, because the disk that fills up is also the selected one that later vanishes. Changes to
 * the list are awaited by running the main queue.
 */
#include <SectionKit/ScanPlaces.h>
#include <SectionKit/TableExporter.h>

#include <CoreKit/LogRecorder.h>
#include <Files/AtomicWrite.h>
#include <Files/Path.h>
#include <Services/ErrorAlert.h>
#include <Support/OwnMounts.h>
#include <Tasks/MainQueue.h>

#include <filesystem>
#include <gmock/gmock.h>
#include <sys/mount.h>

using namespace norvale;
using namespace testing;

namespace {

const std::string stick = "/Volumes/Stick";

bool mountDisk(const std::string& path) {
    std::filesystem::create_directory(path);
    // 64k is 65,536 bytes, too little for the table below with its cell of 100,000 characters.
    return ::mount("none", path.c_str(), "tmpfs", 0, "size=64k") == 0;
}

struct Alerts : mac::ErrorAlert {
    std::vector<std::string> shown;
    Alerts() { setShared(this); }
    ~Alerts() override { setShared(nullptr); }
    void show(const std::string& problem, const std::string&) override { shown.push_back(problem); }
};

void waitFor(const std::function<bool()>& isTrue) { EXPECT_TRUE(mac::MainQueue::runUntil(isTrue)); }

} // namespace

TEST(VolumesTest, ComeAndGoAndFillUp) {
    if (!enterOwnMounts()) GTEST_SKIP() << "this system allows no mounts of one's own";
    // The empty tmpfs covers the real /Volumes, so mount points can be created there without
    // touching the system.
    ASSERT_EQ(::mount("none", "/Volumes", "tmpfs", 0, nullptr), 0);
    LogRecorder log;
    AccessStore access(Edition::direct);
    ScanPlaces places(access, "", LogChannel{"test"});
    std::vector<ScanPlaces::Change> changes;
    places.onChange = [&](auto change) { changes.push_back(change); };
    const ScanLocation backups{ScanLocation::Kind::volume, "/Volumes/Time Machine", "Time Machine"};
    ASSERT_TRUE(mountDisk(backups.url));
    std::filesystem::create_directory(backups.url + "/Backups.backupdb");
    places.start();
    waitFor([&] { return std::ranges::count(places.locations(), backups) == 0; });

    ScanLocation expected{ScanLocation::Kind::volume, stick, "Stick"};
    EXPECT_THAT(places.locations(), Not(Contains(expected)));
    ASSERT_TRUE(mountDisk(stick));
    waitFor([&] { return std::ranges::count(places.locations(), expected) == 1; });
    // A disk that merely joins the list is no change; onChange reports the selection and its loss.
    EXPECT_THAT(changes, IsEmpty());
    places.select(expected);

    Alerts alerts;
    ExportTable table{"Files", {"Name"}, {{std::string(100'000, 'x')}}};
    auto file = mac::joined(stick, "list.csv");
    ASSERT_TRUE(mac::replaceFile(file, "old"));
    TableExporter::write(file, ExportFormat::csv, table);
    EXPECT_EQ(mac::readFile(file), "old");
    TableExporter::write("/System/list.csv", ExportFormat::csv, table);
    EXPECT_THAT(alerts.shown,
                ElementsAre("The file “list.csv” couldn’t be saved because there isn’t enough space.",
                            "You don’t have permission to save the file “list.csv” in the folder “System”."));

    // The folder /Volumes/Stick outlives the unmount, so its mere existence must not keep the
    // place in the list.
    ASSERT_EQ(::umount(stick.c_str()), 0);
    waitFor([&] { return places.selected()->kind == ScanLocation::Kind::home; });
    EXPECT_THAT(changes, ElementsAre(ScanPlaces::Change::selected, ScanPlaces::Change::lost));
}
