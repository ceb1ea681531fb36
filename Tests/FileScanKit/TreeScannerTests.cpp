/*
 * Scans small folders into a DiskTree and then asks the tree about them: totals, paths, names,
 * states and order. The helpers below turn paths and names into the tree's handles, with an index
 * of -1 where nothing is found. A tree is a snapshot: tests write their files and set flags first,
 * and removing() gives a new tree while the scanned one stays as it was.
 */
#include "AwkwardTree.h"

#include <FileScanKit/TreeScanner.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::ElementsAre;

// Drops the error and gives null instead; tests that care about the error call TreeScanner
// directly.
std::shared_ptr<const DiskTree> scan(const std::string& root, TreeScanOptions options = {}) {
    auto tree = TreeScanner{std::move(options)}.scan(root);
    return tree ? *tree : nullptr;
}

// An index of -1 stands for a path that the tree does not know as a directory, so that a test can
// compare it like other handles.
DiskTree::Directory directory(const DiskTree& tree, const std::string& path) {
    return tree.directoryAtPath(path).value_or(DiskTree::Directory{-1});
}

// Looks at the files directly in this directory, not below it, and compares the raw bytes of the
// names, because two different names can look the same when displayed.
DiskTree::File file(const DiskTree& tree, DiskTree::Directory directory, std::string_view name) {
    for (auto each : tree.directoryFiles(directory))
        if (tree.nameBytes(each) == name) return each;
    return {-1};
}

std::vector<std::string> names(const DiskTree& tree, const std::vector<DiskTree::Item>& items) {
    std::vector<std::string> names;
    for (auto item : items)
        names.push_back(tree.itemName(item));
    return names;
}

TEST(TreeScanner, AgreesWithFind) {
    AwkwardTree folder;
    // The root is given through a link and "..", but the tree must know it by its plain path: the
    // lookups below start from that.
    auto tree = scan(folder / "link/..");
    ASSERT_TRUE(tree);
    EXPECT_EQ(tree->rootPath(), folder.path());
    for (auto path : {folder.path(), folder / "big", folder / AwkwardTree::brokenName, folder / "empty"}) {
        SizesByFind expected(path);
        EXPECT_EQ(tree->directoryTotals(directory(*tree, path)).fileCount, expected.files) << path;
        EXPECT_EQ(tree->directoryTotals(directory(*tree, path)).directoryCount, expected.directories) << path;
    }
    // Bytes are compared for the root alone. A file with several names gives its size to one of
    // them, so a folder such as big may show less than find does, while the root has all the
    // names.
    SizesByFind expected(folder.path());
    EXPECT_EQ(tree->directoryTotals(DiskTree::root).logicalBytes, expected.logical);
    EXPECT_EQ(tree->directoryAllocatedBytes(DiskTree::root), expected.allocated);
    // link, sparse, big, other, empty and the two entries whose names look alike.
    EXPECT_EQ(tree->rootEntries().size(), 7u);
}

TEST(TreeScanner, KeepsNamesAsTheyAre) {
    AwkwardTree folder;
    auto tree = scan(folder.path());
    auto broken = directory(*tree, folder / AwkwardTree::brokenName);
    auto neighbour = directory(*tree, folder / "bad\xef\xbf\xbd\xef\xbf\xbdname");
    EXPECT_EQ(neighbour.index, -1); // that is a file, and only looks like the folder
    // The name for display equals the real name of the neighbour. It cannot serve as a key, which
    // is why paths are built from the raw bytes, for the folder as well as for the file in it.
    EXPECT_EQ(tree->directoryName(broken), "bad\xef\xbf\xbd\xef\xbf\xbdname");
    EXPECT_EQ(tree->filePath(tree->directoryFiles(broken).front(), broken),
              folder / AwkwardTree::brokenName + "/" + AwkwardTree::brokenName);
}

TEST(TreeScanner, TellsKindsOfFilesApart) {
    AwkwardTree folder;
    auto tree = scan(folder.path());
    auto state = [&](const std::string& path, const char* name) {
        return tree->fileState(file(*tree, directory(*tree, path), name));
    };
    EXPECT_EQ(state(folder.path(), "link"), FileState::symbolicLink);
    EXPECT_EQ(state(folder / "other", "pipe"), FileState::special);
    // Holes in a file are no state of their own.
    EXPECT_TRUE(state(folder.path(), "sparse").isEmpty());

    int countedElsewhere = 0;
    // Three names of one file of 300'000 bytes. Which of them carries the size is left open; the
    // other two must show 0, so that the sum over the tree is 300'000 and not 900'000.
    for (auto [path, name] : {std::pair("big", "data"), {"big/deep", "again"}, {"other", "third"}}) {
        auto row = file(*tree, directory(*tree, folder / path), name);
        EXPECT_TRUE(tree->fileState(row).contains(FileState::hardLink));
        bool isElsewhere = tree->fileState(row).contains(FileState::countedElsewhere);
        EXPECT_EQ(tree->fileLogicalBytes(row), isElsewhere ? 0 : 300'000);
        countedElsewhere += isElsewhere;
    }
    EXPECT_EQ(countedElsewhere, 2);
}

TEST(TreeScanner, MarksDirectoriesThatItDoesNotEnter) {
    TempFolder folder;
    for (auto name : {"cloud/a", "private/a", "skipped/a", "skipped2/a"})
        folder.write(name, "text");
    folder.write("placeholder", "text");
    for (auto name : {"cloud", "placeholder"})
        ASSERT_TRUE(mac::setExtraAttributes(folder / name, {.flags = mac::FileFlags::dataless}));
    TreeScanOptions options;
    // skipped2 begins with the same letters and must still be entered: a rule means a whole name,
    // not a prefix.
    options.skippedPaths = {folder / "skipped"};
    options.privacyProtectedPaths = {folder / "private"};

    auto tree = scan(folder.path(), options);
    auto state = [&](const char* name) { return tree->directoryState(directory(*tree, folder / name)); };
    EXPECT_EQ(state("cloud"), DirectoryState::dataless);
    EXPECT_EQ(state("private"), DirectoryState::privacyProtected);
    EXPECT_EQ(state("skipped"), DirectoryState::skippedByRule);
    EXPECT_TRUE(state("skipped2").isEmpty());
    EXPECT_THAT(tree->ruleSkips(), ElementsAre(RuleSkip{folder / "skipped", 0}));
    EXPECT_THAT(tree->privacySkips(), ElementsAre(folder / "private"));
    // The folder cloud and the file placeholder.
    EXPECT_EQ(tree->subtreeCloudCount(DiskTree::root), 2);
    // skipped2/a and placeholder. The files in the three folders that were not entered are missing
    // here.
    EXPECT_EQ(tree->directoryTotals(DiskTree::root).fileCount, 2);
    EXPECT_EQ(tree->countDirectories(DirectoryState::dataless), 1);
    // No state asked for means no condition, so each directory matches.
    EXPECT_EQ(tree->countDirectories({}), tree->directoryCount());
}

TEST(TreeScanner, FailsOnlyForTheRoot) {
    TempFolder folder;
    // The root counts as a directory of the tree, even when there is nothing in it.
    EXPECT_EQ(scan(folder.path())->directoryCount(), 1);
    EXPECT_TRUE(scan(folder.path())->sortedChildren(DiskTree::root).empty());
    EXPECT_EQ(TreeScanner().scan(folder / "missing").error(), FileScanError::cannotReadRoot(folder / "missing", 2));
}

TEST(DiskTree, KnowsPaths) {
    TempFolder folder;
    folder.write("a/b/file", "");
    folder.write("ab/c", "");
    auto tree = scan(folder.path());
    auto b = directory(*tree, folder / "a/b");
    EXPECT_EQ(tree->directoryPath(b), folder / "a/b");
    EXPECT_EQ(tree->parent(b), directory(*tree, folder / "a"));
    EXPECT_EQ(tree->parent(DiskTree::root), std::nullopt);
    EXPECT_EQ(tree->directoryAtPath(folder.path()), DiskTree::root);
    // Doubled slashes and one at the end make no difference.
    EXPECT_EQ(tree->directoryAtPath(folder / "//a//b/"), b);
    // A file is no directory, a longer name is not a match for the root or for b, and what lies
    // above the root is unknown.
    for (auto path : {folder / "a/b/file", folder.path() + "2", folder / "a/bb", std::string("/")})
        EXPECT_EQ(tree->directoryAtPath(path), std::nullopt) << path;
}

TEST(DiskTree, OrdersChildrenLikeTheFinder) {
    TempFolder folder;
    folder.write("zebra", std::string(100'000, 'z'));
    for (auto name : {"file10", "File2", "file1"})
        folder.write(name, "text");
    folder.makeFolder("empty");
    auto tree = scan(folder.path());
    // Size comes first, so zebra leads in spite of its name. Among the files of equal size, case
    // is ignored and digits count as numbers: 2 comes before 10. The empty folder is last.
    EXPECT_THAT(names(*tree, tree->sortedChildren(DiskTree::root)),
                ElementsAre("zebra", "file1", "File2", "file10", "empty"));
    EXPECT_THAT(names(*tree, tree->sortedChildren(DiskTree::root, 2)), ElementsAre("zebra", "file1"));
    // A limit of 0 means none, not all.
    EXPECT_TRUE(tree->sortedChildren(DiskTree::root, 0).empty());
}

TEST(DiskTree, TakesItemsOff) {
    AwkwardTree folder;
    auto tree = scan(folder.path());
    auto before = tree->directoryTotals(DiskTree::root);
    auto broken = directory(*tree, folder / AwkwardTree::brokenName);
    auto inside = tree->directoryFiles(broken).front();
    auto removedBytes = tree->directoryAllocatedBytes(broken);

    // The folder holds this one file, so removing the file and then the folder must take its bytes
    // off once.
    DiskTree::Removal removeFile{inside, broken}, removeFolder{broken, DiskTree::root};
    DiskTree::Removal removeRoot{DiskTree::root, DiskTree::root};
    // The second list starts with the folder, names it twice and ends with the root. The expected
    // totals are the same for both lists: what is already gone is not subtracted again, and
    // removing the root has no effect.
    for (auto removals :
         {std::vector{removeFile, removeFolder}, {removeFolder, removeFile, removeFolder, removeRoot}}) {
        auto after = tree->removing(removals);
        auto totals = after->directoryTotals(DiskTree::root);
        EXPECT_EQ(totals.allocatedBytes, before.allocatedBytes - removedBytes);
        EXPECT_EQ(totals.fileCount, before.fileCount - 1);
        EXPECT_EQ(totals.directoryCount, before.directoryCount - 1);
        EXPECT_EQ(after->sortedChildren(DiskTree::root).size(), tree->sortedChildren(DiskTree::root).size() - 1);
        // Handles stay valid: a removed directory leaves the children and the totals, but keeps
        // its place in the tree and is still found by its path.
        EXPECT_EQ(after->directoryAtPath(folder / AwkwardTree::brokenName), broken);
        EXPECT_EQ(after->removing(removals)->directoryTotals(DiskTree::root), totals);
    }
    EXPECT_EQ(tree->directoryTotals(DiskTree::root), before);
}

} // namespace
} // namespace norvale
