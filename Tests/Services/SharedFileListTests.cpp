/*
 * Checks the system's shared file lists, such as the login items, by adding, reading and removing
 * items in a test home. A snapshot shows the list at one moment, and its item IDs are what remove
 * expects.
 */
#include <Services/SharedFileList.h>
#include <Support/TestHome.h>

#include <gtest/gtest.h>

namespace {

using mac::SharedFileList;

TEST(SharedFileList, KeepsItsItemsInOrder) {
    TestHome home;
    auto list = SharedFileList::create(SharedFileList::Kind::sessionLoginItems);
    ASSERT_TRUE(list);
    EXPECT_TRUE(list->snapshot()->empty());

    for (auto name : {"One.app", "Two.app", "Three.app"})
        EXPECT_TRUE(list->append(home.makeFolder(name)));
    EXPECT_FALSE(list->append(home / "Gone.app"));
    // An item whose file vanishes later keeps its place in the list and loses just its path,
    // whereas a missing file cannot be added at all.
    std::filesystem::remove(home / "Three.app");
    auto items = *SharedFileList::create(SharedFileList::Kind::sessionLoginItems)->snapshot();
    ASSERT_EQ(items.size(), 3u);
    EXPECT_EQ(items[0].name, "One");
    EXPECT_EQ(items[1].path, home / "Two.app");
    EXPECT_EQ(items[2].path, std::nullopt) << "the file is gone";

    EXPECT_TRUE(list->remove(items[0].id));
    // The ID is used up after the first removal, so this finds nothing.
    EXPECT_FALSE(list->remove(items[0].id));
    EXPECT_EQ(list->snapshot()->size(), 2u);
    EXPECT_TRUE(SharedFileList::create(SharedFileList::Kind::recentDocuments)->snapshot()->empty()) << "another list";
    EXPECT_TRUE(list->removeAll());
    EXPECT_TRUE(list->snapshot()->empty());
}

} // namespace
