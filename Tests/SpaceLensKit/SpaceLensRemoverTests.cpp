/*
 * Checks how measured items are moved to the Trash when the disk has changed since the scan or
 * changes during the removal. The fixture writes four items of one block and measures them, and a
 * test then alters the files behind the back of that tree. The deleter reaches the system through
 * replaceable functions, so the Trash lies in the test folder. Results are compared with the
 * report, the record for putting back, the journal and the files themselves.
 */
#include "MeasuredFolder.h"

#include <Files/Trash.h>
#include <SpaceLensKit/SpaceLensRemover.h>
#include <SpaceLensKit/SpaceLensScan.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct SpaceLensRemoverTest : testing::Test {
    MeasuredFolder home;
    SafeDeleter deleter{DeletionScope::SpaceLensItems{home.path()}, {}, home / "journal"};
    SpaceLensRemover remover{deleter, home.path()};

    SpaceLensRemoverTest() {
        // Sends everything to the .Trash of the test home, where the tests can find it and the
        // real one stays untouched.
        deleter.trash = [this](const mac::OpenedItem& item) { return mac::moveToTrash(item, home.path()); };
        // A fixed list keeps the mounted disks of the machine out of the result.
        deleter.mountPoints = [] { return std::vector<std::string>{"/"}; };
        for (auto name : {"folder/inside", "file", "swapped", "other"})
            home.writeBlocks(name, 1);
        home.measure();
    }

    // Pairs an item of the scan with its path and a size of one block. The names must exist in the
    // measured tree, but the files may have changed since.
    std::vector<SpaceRemovalTarget> targets(std::initializer_list<const char*> names) const {
        std::vector<SpaceRemovalTarget> targets;
        for (auto name : names)
            targets.push_back({home.item(name), home / name, 4096});
        return targets;
    }
};

TEST_F(SpaceLensRemoverTest, MovesWhatIsStillAsMeasured) {
    std::filesystem::remove(home / "swapped");
    home.write("swapped/precious", "a folder now");
    std::vector<std::size_t> progress;
    // Packs both numbers into one: 2 of 3 done becomes 23. The skipped item counts as done too.
    auto removal = remover.remove(targets({"folder", "swapped", "file"}), false,
                                  [&](std::size_t done, std::size_t total) { progress.push_back(done * 10 + total); });

    EXPECT_THAT(removal.removed, ElementsAre(home.item("folder"), home.item("file")));
    ASSERT_TRUE(removal.record);
    EXPECT_EQ(removal.record->files.size(), 2u);
    EXPECT_EQ(removal.record->totalBytes(), 2 * 4096);
    // Outcomes keep the order of the targets, so index 1 is "swapped".
    EXPECT_EQ(removal.report.outcomes.at(1).result, SkipReason::changedSinceScan);
    EXPECT_THAT(removal.summary().problems,
                ElementsAre(TrashProblem{"swapped", SkipReason(SkipReason::changedSinceScan).localizedText()}));
    EXPECT_THAT(progress, ElementsAre(13, 23, 33));
    EXPECT_TRUE(home.has("swapped/precious"));
    EXPECT_TRUE(home.has(".Trash/folder/inside"));
    EXPECT_FALSE(home.has("file"));
    // The header counts what was asked for, including the item that is skipped.
    EXPECT_THAT(home.read("journal"), HasSubstr("SPACE-LENS 3 items\n"));
    EXPECT_THAT(home.read("journal"), HasSubstr("SKIPPED (changed since scan)"));
}

TEST_F(SpaceLensRemoverTest, DoesNotFollowAFolderThatBecameALink) {
    home.write("another/inside", "never checked");
    std::filesystem::rename(home / "folder", home / "moved");
    std::filesystem::create_directory_symlink("another", home / "folder");
    auto inside = targets({"file"});
    // The item is a valid one from the scan, but its path now leads through the link. Only a check
    // of the parent folders can notice that, as the last component is an ordinary file.
    inside.front().url = home / "folder/inside";
    auto removal = remover.remove(inside);
    EXPECT_FALSE(removal.record);
    EXPECT_EQ(removal.report.outcomes.at(0).result, SkipReason::symlinkedPath);
    EXPECT_TRUE(home.has("another/inside"));
}

/// While the first item moves, others take the names of the next ones.
TEST_F(SpaceLensRemoverTest, LooksAtEachItemWhenItsTurnComes) {
    home.write("new", "another file");
    // Runs after "folder" has moved and before the next item. "swapped" becomes a folder and
    // "other" gets a different file under the same name. A check of all items up front would miss
    // both.
    auto removal = remover.remove(targets({"folder", "swapped", "other", "file"}), false, [&](std::size_t done, auto) {
        if (done != 1) return;
        std::filesystem::remove(home / "swapped");
        home.write("swapped/precious", "a folder now");
        std::filesystem::rename(home / "new", home / "other");
    });
    EXPECT_THAT(removal.removed, ElementsAre(home.item("folder"), home.item("file")));
    EXPECT_EQ(removal.report.outcomes.at(1).result, SkipReason::changedSinceScan);
    EXPECT_EQ(removal.report.outcomes.at(2).result, SkipReason::changedSinceScan);
    EXPECT_TRUE(home.has("swapped/precious"));
    EXPECT_EQ(home.read("other"), "another file");
}

TEST_F(SpaceLensRemoverTest, TellsWhatItDidNotComeTo) {
    bool isStopped = false;
    deleter.isCancelled = [&] { return isStopped; };
    // The stop is set once the first item is done. The remaining two are counted as not tried and
    // aren't reported as problems.
    auto removal = remover.remove(targets({"folder", "file", "other"}), false, [&](auto...) { isStopped = true; });
    EXPECT_THAT(removal.removed, ElementsAre(home.item("folder")));
    EXPECT_EQ(removal.summary().notTriedCount, 2);
    EXPECT_TRUE(removal.summary().problems.empty());
    EXPECT_TRUE(home.has("file"));
}

TEST_F(SpaceLensRemoverTest, ChangesNothingInADryRun) {
    auto removal = remover.remove(targets({"folder", "file"}), true);
    EXPECT_FALSE(removal.record);
    EXPECT_TRUE(removal.removed.empty());
    // The report counts what would have gone, while the list of removed items stays empty so that
    // no caller takes them out of its tree.
    EXPECT_EQ(removal.report.handledCount(), 2u);
    EXPECT_TRUE(home.has("file"));
    EXPECT_THAT(home.read("journal"), HasSubstr("SPACE-LENS 2 items [DRY]\n"));
}

TEST_F(SpaceLensRemoverTest, KeepsTheRestOfTheDiskAsItWas) {
    ScanLocation disk{ScanLocation::Kind::volume, home.path(), "Disk"};
    SpaceLensScan scan{disk, home.tree, VolumeUsage(1'000'000, 400'000, 500'000, {})};
    // What the disk uses, 1'000'000 - 400'000 = 600'000 bytes, less the four scanned blocks of
    // 16'384 leaves 583'616.
    EXPECT_EQ(scan.unaccountedBytes(), 600'000 - 4 * 4096);
    auto after = scan.removing(std::vector{home.item("folder")}, 4096);
    EXPECT_EQ(after.scannedBytes(), 3 * 4096);
    // The removed block leaves both the used and the scanned bytes, so the difference stays the
    // same.
    EXPECT_EQ(after.unaccountedBytes(), scan.unaccountedBytes());
    // For a single folder the usage of the disk says nothing about what the scan left out, so
    // there is no value.
    scan.location.kind = ScanLocation::Kind::folder;
    EXPECT_EQ(scan.unaccountedBytes(), std::nullopt);
    // Only 1'000 bytes are in use here against 16'384 scanned. The result stops at 0 and doesn't
    // become negative.
    scan = {disk, home.tree, VolumeUsage(1'000'000, 999'000, 999'000, {})};
    EXPECT_EQ(scan.unaccountedBytes(), 0);
}

} // namespace
} // namespace norvale
