/*
 * These tests look at the machine itself and not just at folders of their own, so they need its
 * layout: a volume mounted at /Volumes/Backup, a startup disk called Macintosh HD, and /Users,
 * /proc and /usr/libexec/mac in place. They also need a user whom permissions can stop, since root
 * would read the locked folders and no issue would be reported.
 */
#include <FileScanKit/ContentHasher.h>
#include <FileScanKit/FileFinder.h>
#include <FileScanKit/FileScanner.h>
#include <FileScanKit/ScanLocations.h>
#include <FileScanKit/TreeScanner.h>
#include <FileScanKit/VolumeUsage.h>
#include <Files/Attributes.h>
#include <Support/TempFolder.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::ElementsAre;

TEST(Scans, DoNotEnterOtherVolumes) {
    auto report = FileScanner().scan("/Volumes");
    ASSERT_TRUE(report);
    EXPECT_EQ(report->skippedMountPoints, 1);
    // The same mount point that was skipped a moment ago may be scanned when it is the root.
    EXPECT_TRUE(FileScanner().scan("/Volumes/Backup"));

    auto tree = TreeScanner().scan("/");
    ASSERT_TRUE(tree);
    // Takes the directory for granted: a path that is not in the tree would dereference an empty
    // optional.
    auto state = [&](const char* path) { return (*tree)->directoryState(*(*tree)->directoryAtPath(path)); };
    EXPECT_EQ(state("/Volumes/Backup"), DirectoryState::mountPoint);
    EXPECT_EQ(state("/proc"), DirectoryState::mountPoint);
    // An empty state means an ordinary directory that was entered.
    EXPECT_TRUE(state("/Users").isEmpty());
    EXPECT_EQ((*tree)->directoryPath(*(*tree)->directoryAtPath("/Users")), "/Users");

    // A folder that the launcher shows a second time: the files in it would pass for duplicates.
    EXPECT_GE(FileScanner().scan("/usr/libexec/mac")->skippedMountPoints, 1);
}

TEST(Scans, ListWhatTheyCannotRead) {
    TempFolder folder;
    folder.write("open/file", "text");
    // Ten more than the list of issues holds, so the count has to go on to 60 while the list stops
    // at 50.
    for (int i = 0; i < 60; ++i) {
        auto path = folder.makeFolder("locked" + std::to_string(i));
        std::filesystem::permissions(path, std::filesystem::perms::none);
    }
    auto report = FileScanner().scan(folder.path());
    EXPECT_EQ(report->issueCount, 60);
    EXPECT_EQ(report->issues.size(), 50u);
    // 13 is EACCES.
    EXPECT_EQ(report->issues.front().code, 13);
    EXPECT_EQ(report->issues.front().message(), "Permission denied");
    EXPECT_EQ(report->totals.fileCount, 1);

    auto tree = *TreeScanner().scan(folder.path());
    EXPECT_EQ(tree->issueCount(), 60);
    EXPECT_EQ(tree->issues().size(), 50u);
    EXPECT_EQ(tree->subtreeUnreadableCount(DiskTree::root), 60);
    EXPECT_EQ(FileScanner().scan(folder / "locked1").error(), FileScanError::cannotReadRoot(folder / "locked1", 13));

    // Listed, but not entered: every entry in it is a problem of its own.
    folder.write("names/a", "");
    // Reading without searching: the names can be listed, but asking for the status of an entry
    // fails. So the scan itself succeeds and reports the entry.
    std::filesystem::permissions(folder / "names", std::filesystem::perms::owner_read);
    EXPECT_EQ(FileScanner().scan(folder / "names")->issues, (std::vector{ScanIssue{folder / "names/a", 13}}));
    // Entries of a folder that cannot be searched cannot be deleted either, so the rights are
    // given back for the clean-up.
    std::filesystem::permissions(folder / "names", std::filesystem::perms::owner_all);
}

TEST(ContentHasher, ReadsFilesOfOtherOwners) {
    auto status = *mac::fileStatus("/etc/passwd");
    ASSERT_EQ(status.owner, 0u);
    // The same file under its other path, with the ID and size read through the first one. It
    // belongs to root, but others may read it.
    auto outcomes = ContentHasher().hash({{"/private/etc/passwd", status.fileID, status.size}}, HashScope::whole);
    EXPECT_TRUE(outcomes->front().digest());
}

TEST(ScanLocations, OfferTheDiskHomeAndVolumes) {
    ScanLocation home{ScanLocation::Kind::home, "/Users/demo", "demo"};
    ScanLocation backup{ScanLocation::Kind::volume, "/Volumes/Backup", "Backup"};
    // The flag decides whether the startup disk is offered; home and the volumes come in the same
    // order either way.
    EXPECT_THAT(ScanLocations::all("/Users/demo", true), ElementsAre(ScanLocations::startupDisk(), home, backup));
    EXPECT_THAT(ScanLocations::all("/Users/demo", false), ElementsAre(home, backup));
    EXPECT_EQ(ScanLocations::startupDisk().name, "Macintosh HD");
}

TEST(VolumeUsage, BelongsToTheVolumeOfAnItem) {
    auto usage = VolumeUsage::of("/Volumes/Backup");
    ASSERT_TRUE(usage);
    EXPECT_EQ(usage->name, "Backup");
    EXPECT_GT(usage->total, usage->used());
    EXPECT_EQ(VolumeUsage::of("/Users")->name, "Macintosh HD");
    EXPECT_FALSE(VolumeUsage::of("/missing"));
    // Built from bare numbers with no disk behind them; both derived figures must come out as 0
    // and not below.
    EXPECT_EQ(VolumeUsage(10, 20, 5, {}).used(), 0);
    EXPECT_EQ(VolumeUsage(10, 20, 5, {}).purgeable(), 0);
}

} // namespace
} // namespace norvale
