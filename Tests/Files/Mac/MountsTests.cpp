/*
 * Checks which mounts are presented as volumes, which volume an item belongs to, and how much room
 * each reports. The tests need a prepared system with a startup disk at "/" and a second volume at
 * /Volumes/Backup. The later ones write and remove real files there, as the room reported has to
 * follow removals made through OpenedFolder.
 */
#include <Files/Mounts.h>
#include <Files/OpenedFolder.h>
#include <Support/OwnMounts.h>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace mac {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Not;

TEST(Mounts, ShowTheStartupDiskAndVolumes) {
    auto volumes = mountedVolumes();
    ASSERT_EQ(volumes.size(), 2u);
    EXPECT_EQ(volumes[0].path, "/");
    EXPECT_EQ(volumes[0].name, "Macintosh HD");
    EXPECT_TRUE(volumes[0].isRoot);
    EXPECT_EQ(volumes[1].path, "/Volumes/Backup");
    EXPECT_EQ(volumes[1].name, "Backup");
    EXPECT_FALSE(volumes[1].isReadOnly);
    EXPECT_FALSE(volumes[1].uuid) << "a disk that sleeps would have to wake up";
}

TEST(Mounts, HideWhatHoldsTheMacTogether) {
    EXPECT_THAT(mountPoints().value(),
                AllOf(Contains("/"), Contains("/dev"), Contains("/proc"), Contains("/Volumes/Backup"),
                      Not(Contains("/usr")), Not(Contains("/private/etc"))));
    EXPECT_TRUE(isMountPoint("/Volumes/Backup"));
    EXPECT_FALSE(isMountPoint("/Volumes"));
}

TEST(Mounts, KnowTheVolumeOfAnItem) {
    EXPECT_EQ(volumeOf("/Volumes/Backup")->path, "/Volumes/Backup");
    EXPECT_EQ(volumeOf("/Users")->path, "/");
    EXPECT_EQ(volumeOf("/usr/bin")->path, "/");
    EXPECT_FALSE(volumeOf("/missing"));
    // The list of all volumes leaves the uuid out; asking for the volume of one item brings it.
    EXPECT_TRUE(volumeOf("/Volumes/Backup")->uuid);
    EXPECT_NE(volumeOf("/Volumes/Backup")->uuid, volumeOf("/")->uuid);
    auto capacity = volumeCapacity("/Volumes/Backup");
    EXPECT_GT(capacity->total, 0);
    EXPECT_LE(capacity->available, capacity->total);
}

TEST(Mounts, HaveTheirOwnSizeWhichFollowsWhatIsRemoved) {
    for (std::string volume : {"/", "/Volumes/Backup"}) {
        SCOPED_TRACE(volume);
        // Files for the startup disk go to a folder inside it, so its room is asked for by two
        // different paths below.
        auto place = volume == "/" ? std::string("/private/tmp") : volume;
        auto folder = OpenedFolder::open(place);
        std::ofstream(place + "/test.bin") << std::string(5'000'000, 'x');
        // Both names share the same data, so only the second removal gives back the 5,000,000
        // bytes.
        std::filesystem::create_hard_link(place + "/test.bin", place + "/test too.bin");
        auto before = volumeCapacity(volume);
        EXPECT_LT(before->total, 5'000'000'000) << "not the machine's disk";
        EXPECT_TRUE(folder->removeFile("test.bin"));
        EXPECT_EQ(volumeCapacity(place)->available, before->available) << "it has another name";
        EXPECT_TRUE(folder->removeFile("test too.bin"));
        EXPECT_GE(volumeCapacity(volume)->available, before->available + 5'000'000);
    }
}

TEST(Mounts, FollowWhatIsRemovedFromADiskThatWasAway) {
    if (!enterOwnMounts()) GTEST_SKIP() << "this system allows no mounts of one's own";
    const std::string backup = "/Volumes/Backup";
    const auto removeFile = [&] {
        std::ofstream(backup + "/test.bin") << std::string(5'000'000, 'x');
        return OpenedFolder::open(backup)->removeFile("test.bin").has_value();
    };
    // A first removal before the new mount gives the program a chance to remember the old one.
    ASSERT_TRUE(removeFile());
    // Binding the folder onto itself lays a new mount over the same path, as when a disk has come
    // back.
    ASSERT_EQ(::mount(backup.c_str(), backup.c_str(), nullptr, MS_BIND, nullptr), 0);
    auto before = volumeCapacity(backup);
    ASSERT_TRUE(removeFile());
    // The file was written after before was read, so the gain has to come from counting the
    // removal.
    EXPECT_GE(volumeCapacity(backup)->available, before->available + 5'000'000);
}

} // namespace
} // namespace mac
