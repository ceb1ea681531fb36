/*
 * Tests which items count as marked for removal, and which are locked against it. Marks are kept
 * so that no marked item lies inside another: checking a folder takes in the marks below it, and
 * their bytes are counted once. Locks come from the path of an item and from what the scan found
 * in it.
 */
#include "MeasuredFolder.h"

#include <Files/Attributes.h>
#include <SpaceLensKit/SpaceItemLock.h>
#include <SpaceLensKit/SpaceMarks.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::UnorderedElementsAre;

TEST(SpaceMarks, CountNoByteTwice) {
    MeasuredFolder home;
    for (auto name : {"a/deep/one", "a/two", "b/three"})
        home.writeBlocks(name, 1);
    home.measure();
    auto& tree = *home.tree;
    SpaceMarks marks;
    // "a/deep" comes last and replaces the mark on the file inside it, while "a/two" beside it
    // stays.
    for (auto name : {"a/deep/one", "a/two", "b/three", "a/deep"})
        marks.check(home.item(name), tree);
    EXPECT_THAT(marks.items(), UnorderedElementsAre(home.item("a/deep"), home.item("a/two"), home.item("b/three")));

    marks.check(home.item("a"), tree);
    // Already covered by "a", so this adds no mark.
    marks.check(home.item("a/two"), tree);
    EXPECT_THAT(marks.items(), UnorderedElementsAre(home.item("a"), home.item("b/three")));
    EXPECT_EQ(marks.totalBytes(tree), 3 * 4096);
    EXPECT_TRUE(marks.covers(home.item("a/deep/one"), tree));
    // Covered means marked itself or through a folder above it, contained only the former.
    EXPECT_FALSE(marks.contains(home.item("a/deep/one")));
    // A marked child doesn't cover its folder, even when it is all there is in it.
    EXPECT_FALSE(marks.covers(home.item("b"), tree));

    // Has no effect, because the mark is on "a" and not on this item.
    marks.uncheck(home.item("a/two"));
    EXPECT_TRUE(marks.covers(home.item("a/two"), tree));
    marks.remove(std::vector{home.item("a")});
    EXPECT_FALSE(marks.covers(home.item("a/two"), tree));
    EXPECT_EQ(marks.count(), 1u);
}

TEST(SpaceItemLock, KnowsThePathAndTheScan) {
    MeasuredFolder home;
    for (auto name : {"Project/deep/cloud", "Plain/file", "Documents/file", "Library/file", "Private/file"})
        home.write(name, "text");
    // A file whose content is only in the cloud locks the folders above it too, as the case
    // "Project" shows.
    ASSERT_TRUE(mac::setExtraAttributes(home / "Project/deep/cloud", {.flags = mac::FileFlags::dataless}));
    TreeScanOptions options;
    // The scan has to be told of this folder, so the lock depends on the tree and not on the name
    // alone.
    options.privacyProtectedPaths = {home / "Private"};
    home.tree = TreeScanner{options}.scan(home.path()).value();

    std::pair<const char*, std::optional<SpaceLensLock>> cases[] = {
        {"Project", SpaceLensLock::cloud},
        {"Project/deep/cloud", SpaceLensLock::cloud},
        {"Plain", std::nullopt},
        {"Plain/file", std::nullopt},
        {"Documents", SpaceLensLock::standardFolder},
        {"Library/file", SpaceLensLock::library},
        {"Private", SpaceLensLock::privacyProtected},
    };
    for (auto [name, lock] : cases)
        EXPECT_EQ(itemLock(home.item(name), *home.tree, home.path()), lock) << name;
}

} // namespace
} // namespace norvale
