/*
 * Each scan test builds a folder tree on disk, runs FileScanner over it and checks the report
 * against numbers that come from elsewhere: SizesByFind, mac::fileStatus() or counts that follow
 * from the files just written. Flags, clone identities and dates are set before the scan, because
 * the report shows the disk as it was at that moment. The last test needs no disk and checks how
 * FreedSpace adds up shared data.
 */
#include "AwkwardTree.h"

#include <FileScanKit/FileScanner.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

// Compares whole paths. The pointer leads into the report's own items, so it lasts no longer than
// the report, and it is null when no item has this path.
const ScanItem* item(const ScanReport& report, const std::string& path) {
    auto found = std::ranges::find(report.items, path, &ScanItem::url);
    return found == report.items.end() ? nullptr : &*found;
}

TEST(FileScanner, AgreesWithFind) {
    AwkwardTree tree;
    auto report = FileScanner().scan(tree.path());
    ASSERT_TRUE(report);
    SizesByFind expected(tree.path());
    EXPECT_EQ(report->totals.fileCount, expected.files);
    EXPECT_EQ(report->totals.directoryCount, expected.directories);
    EXPECT_EQ(report->totals.logicalBytes, expected.logical);
    EXPECT_EQ(report->totals.allocatedBytes, expected.allocated);
    EXPECT_EQ(report->issueCount, 0);
    EXPECT_FALSE(report->freedSpace);

    // Largest allocation first; equal neighbours pass too.
    EXPECT_TRUE(std::ranges::is_sorted(report->items, std::greater(),
                                       [](const ScanItem& each) { return each.totals.allocatedBytes; }));
    auto* broken = item(*report, tree / AwkwardTree::brokenName);
    ASSERT_TRUE(broken); // under its real name, not under that of its neighbour
    // What a file takes on disk depends on the file system, so the item's own allocated size goes
    // into the expected value and the comparison rests on the other numbers.
    EXPECT_EQ(broken->totals, (SizeTotals{1, 1, 20'000, broken->totals.allocatedBytes}));
    // The link leads to a folder, yet it is listed as itself and not as its target.
    EXPECT_FALSE(item(*report, tree / "link")->isDirectory);
}

TEST(FileScanner, ResolvesTheRoot) {
    AwkwardTree tree;
    for (auto root : {tree / "link", tree / "big/", tree / "other/../big"}) {
        auto report = FileScanner().scan(root);
        ASSERT_TRUE(report) << root;
        EXPECT_EQ(report->root, tree / "big");
        // These are data, deep/again and deep/er/text. The first two are names of one file, and
        // each name counts.
        EXPECT_EQ(report->totals.fileCount, 3);
    }
    EXPECT_EQ(FileScanner().scan(tree / "missing").error(), FileScanError::cannotReadRoot(tree / "missing", 2));
    EXPECT_EQ(FileScanner().scan(tree / "sparse").error(), FileScanError::cannotReadRoot(tree / "sparse", 20));
}

TEST(FileScanner, LeavesOutNamesOfTheRootOnly) {
    TempFolder folder;
    folder.write("a.log", "");
    folder.write(".hidden.log", "");
    folder.write("A.LOG", "");
    folder.write("inside/b.log", "");
    folder.write("inside/unwanted/c", "");
    folder.write("unwanted/d", "");
    // The ending .log and the name unwanted appear both at the root and inside a folder, so the
    // totals show how far the rules reach: of six files written, three are counted.
    FileScanner scanner{
        {.skippedRootNames = {"*.log"}, .isLeftOut = [](const std::string& name) { return name == "unwanted"; }}};
    auto report = scanner.scan(folder.path());
    EXPECT_EQ(report->skippedRootEntries, 2);
    EXPECT_EQ(report->totals.fileCount, 3);
}

TEST(FileScanner, EntersNoPlaceholders) {
    TempFolder folder;
    folder.write("cloud/inside", "");
    folder.write("here/cloud/inside", "");
    for (auto path : {folder / "cloud", folder / "here/cloud"})
        ASSERT_TRUE(mac::setExtraAttributes(path, {.flags = mac::FileFlags::dataless}));
    auto report = FileScanner().scan(folder.path());
    // One folder lies at the root, the other a level deeper. Each holds a file, so a file count of
    // 0 shows that neither was entered.
    EXPECT_EQ(report->skippedDatalessDirectories, 2);
    EXPECT_EQ(report->totals.fileCount, 0);
    EXPECT_EQ(report->items.size(), 1u);
}

TEST(FileScanner, KnowsWhatRemovingFrees) {
    AwkwardTree tree; // three names of one file: two in "big", one in "other"
    for (auto name : {"clone1", "clone2", "partly"})
        tree.write(std::string("clones/") + name, std::string(100'000, 'c'));
    mac::CloneIdentity whole{.cloneID = 5, .cloneCount = 2, .sharesAllBlocks = true};
    ASSERT_TRUE(mac::setExtraAttributes(tree / "clones/clone1", {.clone = whole}));
    ASSERT_TRUE(mac::setExtraAttributes(tree / "clones/clone2", {.clone = whole}));
    // The second owner of this clone is not in the tree, so removing this one frees just the 4096
    // bytes that it shares with nobody.
    ASSERT_TRUE(mac::setExtraAttributes(tree / "clones/partly", {.clone = mac::CloneIdentity{6, 2, false, 4096}}));

    auto report = FileScanner{{.measuresFreedSpace = true}}.scan(tree.path());
    ASSERT_TRUE(report);
    auto allocated = [&](const char* name) { return mac::fileStatus(tree / name)->allocatedSize; };
    auto *big = item(*report, tree / "big"), *other = item(*report, tree / "other");
    // Without big, the name in other still keeps the linked data alive, so text alone is freed.
    EXPECT_EQ(big->freedSpace->bytes(), allocated("big/deep/er/text"));
    EXPECT_EQ(other->freedSpace->bytes(), allocated("other/dangling")); // a link takes a block on btrfs
    // Together the two folders hold all three names, so the data is freed as well, and counts
    // once.
    EXPECT_EQ(FreedSpace::combinedBytes(std::vector{*big->freedSpace, *other->freedSpace}),
              allocated("big/data") + allocated("big/deep/er/text") + allocated("other/dangling"));
    // Both whole clones go, which frees their common blocks once. If each of the three files takes
    // 102'400 bytes, that makes 102'400 + 4'096 = 106'496 out of 307'200.
    EXPECT_EQ(item(*report, tree / "clones")->freedSpace->bytes(), allocated("clones/clone1") + 4096);
    EXPECT_EQ(report->freedSpace->bytes(),
              report->totals.allocatedBytes - allocated("clones/clone1") - allocated("clones/partly") + 4096);
}

TEST(FileScanner, KeepsAccessDates) {
    TempFolder folder;
    folder.write("inside/file", "text");
    timespec old[2] = {{1'000'000, 0}, {2'000'000, 0}}; // listed before it was changed: any listing would update it
    for (auto path : {folder.path(), folder / "inside"})
        ASSERT_EQ(::utimensat(AT_FDCWD, path.c_str(), old, 0), 0);
    // The file lies in the inner folder, so finding it shows that both folders were really listed.
    EXPECT_EQ(FileScanner().scan(folder.path())->totals.fileCount, 1);
    for (auto path : {folder.path(), folder / "inside"})
        EXPECT_EQ(mac::fileStatus(path)->accessed, mac::fileDate(1'000'000, 0)) << path;
}

TEST(FileScanner, ReportsProgress) {
    AwkwardTree tree;
    std::atomic<int> reports = 0;
    auto count = [&](const ScanProgress& progress) {
        ++reports;
        EXPECT_GT(progress.filesScanned, 0);
    };
    FileScanner().scan(tree.path(), count);
    EXPECT_EQ(reports, 0); // over before the first interval
    // An empty interval holds no report back, so their number follows the directories and not the
    // speed of the disk.
    auto report = FileScanner{{.progressInterval = {}}}.scan(tree.path(), count);
    EXPECT_EQ(reports, report->totals.directoryCount + 1);
}

TEST(FreedSpace, CountsSharedDataOnceAndOnlyWhenAllOwnersAreThere) {
    FreedSpace::DataKey key{1, true, 9};
    FreedSpace one{.privateBytes = 10};
    // Three owners share 500 bytes. Two of them free 2 * 10 = 20, all three 3 * 10 + 500 = 530.
    one.addOwner(key, 3, 500);
    EXPECT_EQ(FreedSpace::combinedBytes(std::vector<FreedSpace>()), 0);
    EXPECT_EQ(FreedSpace::combinedBytes(std::vector(2, one)), 20);
    EXPECT_EQ(FreedSpace::combinedBytes(std::vector(3, one)), 530);
}

} // namespace
} // namespace norvale
