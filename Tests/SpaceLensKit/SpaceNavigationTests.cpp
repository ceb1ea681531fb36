/*
 * Tests moving between folders of a measured tree with a back and a forward stack, and what
 * becomes of both when folders are removed. Opening another folder puts the current one on the
 * back stack and clears the forward stack. After a removal, leaveRemoved has to be called with the
 * new tree, since the stacks hold folders of the old one.
 */
#include "MeasuredFolder.h"

#include <SpaceLensKit/SpaceNavigation.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct SpaceNavigationTest : testing::Test {
    MeasuredFolder home;
    SpaceNavigation navigation;

    SpaceNavigationTest() {
        for (auto name : {"a/b/c/file", "other/file", "Tool.app/file"})
            home.write(name, "text");
        home.makeFolder("empty");
        home.measure();
    }
};

TEST_F(SpaceNavigationTest, GoesBackAndForward) {
    auto a = home.folder("a"), other = home.folder("other");
    navigation.open(a);
    navigation.open(other);
    navigation.goBack();
    // The fields are the current folder, the back stack and the forward stack, with the latest
    // step at the end.
    EXPECT_EQ(navigation, (SpaceNavigation{a, {DiskTree::root}, {other}}));
    navigation.open(a);
    EXPECT_TRUE(navigation.canGoForward()) << "opening the open folder changes nothing";
    navigation.goForward();
    EXPECT_EQ(navigation, (SpaceNavigation{other, {DiskTree::root, a}, {}}));
    navigation.goBack();
    // The root is also the next folder back, but opening it is a new step and so clears the way
    // forward.
    navigation.open(DiskTree::root);
    EXPECT_FALSE(navigation.canGoForward());
    EXPECT_THAT(SpaceNavigation::pathFromRoot(home.folder("a/b"), *home.tree),
                ElementsAre(DiskTree::root, a, home.folder("a/b")));
}

TEST_F(SpaceNavigationTest, OpensWhatHasSomethingToSee) {
    // The package has a file inside and still can't be opened, just like the empty folder.
    for (auto [name, canOpen] : {std::pair("", true), {"a", true}, {"empty", false}, {"Tool.app", false}})
        EXPECT_EQ(SpaceNavigation::canOpen(home.folder(name), *home.tree), canOpen) << name;
}

TEST_F(SpaceNavigationTest, LeavesRemovedFolders) {
    auto other = home.folder("other");
    for (auto name : {"a", "a/b", "other", "a/b", "a/b/c"})
        navigation.open(home.folder(name));
    // Now "a/b" is current, root, a, a/b and other are behind it, and a/b/c is ahead.
    navigation.goBack();
    auto removed = home.item("a/b");
    auto tree = home.tree->removing(std::vector{DiskTree::Removal{removed.item, removed.parent}});
    navigation.leaveRemoved(*tree);
    // The current folder gives way to its nearest remaining parent. The stacks just lose what is
    // gone, including a/b/c, which was inside the removed folder.
    EXPECT_EQ(navigation.current, home.folder("a"));
    EXPECT_THAT(navigation.backStack, ElementsAre(DiskTree::root, home.folder("a"), other));
    EXPECT_THAT(navigation.forwardStack, IsEmpty());

    navigation.goBack();
    // Looked up in the first tree, which the removal left as it was. Its items are also valid in
    // the trees made from it.
    removed = home.item("other");
    tree = tree->removing(std::vector{DiskTree::Removal{removed.item, removed.parent}});
    navigation.leaveRemoved(*tree);
    EXPECT_EQ(navigation, (SpaceNavigation{DiskTree::root, {DiskTree::root, home.folder("a")}, {home.folder("a")}}));
}

} // namespace
} // namespace norvale
